/*
 * Describes to scripts what two receivers of SDK answers have in common, through templates that
 * take the concrete class. DescribeAccountReceiver registers the receiver's functions, its list of
 * head photo handlers, and the constants that tell answers apart; DescribeShared registers the
 * fields of an answer. A receiver has to supply InitSdkCallBack, RegisterSDKCallback and a static
 * onHeadPhotoCallback, and a record needs the members of AccountAnswer.
 */
#pragma once

#include "startup/sdk/sdk_bridge.h"

#include <algorithm>

// What the publisher's and the channel's bridge share.
namespace startup {

/// The numbers that tell the kind of an answer.
struct SdkEvent
{
    // The table below takes these two numbers from here, so C++ code and scripts can't come to
    // differ.
    static constexpr int callbackLaunchVideoFinish_IOS = 7;
    static constexpr int callbackCropPhotoFinish_IOS = 8;

    // A number is unique only among the names with "_IOS" or among those without: 7 is both
    // callbackVoiceOpenOrCloseMic and callbackLaunchVideoFinish_IOS. A script therefore has to
    // compare with the names of its own platform. Neither set uses 3.
    static constexpr std::pair<const char*, int> all[] = {
        {"callbackInitEvent", 0},
        {"callbackLoginEvent", 1},
        {"callbackLogoutEvent", 2},
        {"callbackGetOtherProperty", 4},
        {"callbackVoiceInit", 5},
        {"callbackVoiceEnterRoom", 6},
        {"callbackVoiceOpenOrCloseMic", 7},
        {"callbackVoiceOpenOrCloseSpeaker", 8},
        {"callbackVoiceQuiteRoom", 9},
        {"callbackVoiceChangeMode", 10},
        {"callbackVoiceStartRecord", 11},
        {"callbackVoiceStopRecord", 12},
        {"callbackVoiceUploadRecord", 13},
        {"callbackVoicePlayRecord", 14},
        {"callbackVoiceStopPlayRecord", 15},
        {"callbackVoiceTranslateRecord", 16},
        {"callbackShareEvent", 17},
        {"callbackSupportUserCenter", 18},
        {"callbackSupportLogout", 19},
        {"callbackSupportQuestionnaire", 20},
        {"callbackSupportGetQuestionnaireUrl", 21},
        {"callbackInitEvent_IOS", 0},
        {"callbackLoginEvent_IOS", 1},
        {"callbackLogoutEvent_IOS", 2},
        {"callbackShareEvent_IOS", 4},
        {"callbackUploadFile_IOS", 5},
        {"callbackSpeechToText_IOS", 6},
        {"callbackLaunchVideoFinish_IOS", callbackLaunchVideoFinish_IOS},
        {"callbackCropPhotoFinish_IOS", callbackCropPhotoFinish_IOS},
        {"callbackPlayRecordFinish_IOS", 9},
        {"callbackFAQRoleLevel_IOS", 10},
    };
};

/// The fields that the answers of both have. Which of them an answer fills is the Android side's choice.
struct AccountAnswer
{
    template <class Record>
    static void DescribeShared(ClassRecord<Record>& c)
    {
        // The word "template" is needed because the type of c depends on Record; without it the
        // "<" would be read as a comparison.
        c.template Constructor<>();
        c.Field("code", &Record::code);
        c.Field("msg", &Record::msg);
        c.Field("adChannel", &Record::adChannel);
        c.Field("android_id", &Record::android_id);
        c.Field("mac", &Record::mac);
        c.Field("imei", &Record::imei);
        c.Field("device_type", &Record::device_type);
        c.Field("brand", &Record::brand);
        c.Field("operators", &Record::operators);
        c.Field("net_type", &Record::net_type);
        c.Field("ppi", &Record::ppi);
        c.Field("sdk_version", &Record::sdk_version);
        c.Field("device_id", &Record::device_id);
        c.Field("iscircle", &Record::iscircle);
        c.Field("canShow", &Record::canShow);
        c.Field("roleLevelThreshold", &Record::roleLevelThreshold);
        c.Field("fileID", &Record::fileID);
        c.Field("result", &Record::result);
        c.Field("url", &Record::url);
    }

    std::string code;   // "0" success, "-1" failure, "-2" cancelled
    std::string msg;
    std::string adChannel, android_id, mac, imei, device_type, brand, operators, net_type, ppi, sdk_version, device_id;
    std::string iscircle;
    // The one number among these fields. When an answer doesn't fill it, it stays 0, while the
    // texts stay empty.
    int canShow = 0;
    std::string roleLevelThreshold, fileID, result, url;
};

/// The members that the receivers of both offer to scripts.
template <class Receiver>
void DescribeAccountReceiver(ClassRecord<Receiver>& c)
{
    c.Static("InitSdkCallBack", &Receiver::InitSdkCallBack);
    c.Method("RegisterSDKCallback", &Receiver::RegisterSDKCallback);

    // The list belongs to the class: scripts may call these two on it or on a component, so the handler comes last.
    c.Static("AddOnHeadPhotoCallback", [](Arguments& in, Results&) {
        // The last argument is the handler: called on the class with one argument it is number 1,
        // called on a component with two it is number 2. With no arguments, max makes it read
        // number 1 and not 0.
        Receiver::onHeadPhotoCallback.Add(in.Read<LUACALLBACKFUNC>(std::max(1, in.Count())));
    });
    c.Static("RemoveOnHeadPhotoCallback", [](Arguments& in, Results&) {
        // Read in the same way as for adding, so a handler added through the class can be removed
        // through a component.
        Receiver::onHeadPhotoCallback.Remove(in.Read<LUACALLBACKFUNC>(std::max(1, in.Count())));
    });

    // The number is copied into the getter, which outlives the loop. A script reads
    // callbackShareEvent as 17 and callbackShareEvent_IOS as 4.
    for (const auto& event : SdkEvent::all)
        c.StaticProperty(event.first, [number = event.second] { return number; });
    // These are texts because the code of an answer is one; in Lua "0" and 0 aren't equal.
    c.StaticProperty("callbackMethodSuccess", [] { return "0"; });
    c.StaticProperty("callbackMethodFail", [] { return "-1"; });
    c.StaticProperty("callbackMethodCancel", [] { return "-2"; });
}

}   // namespace startup
