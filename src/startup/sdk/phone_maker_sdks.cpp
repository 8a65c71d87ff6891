#include "startup/sdk/phone_maker_sdks.h"

namespace startup {

void MISDKCallbackObj::Describe(ClassRecord<MISDKCallbackObj>& c)
{
    c.Constructor<>();
    c.Field("msg", &MISDKCallbackObj::msg);
    c.Field("code", &MISDKCallbackObj::code);
    c.Field("uid", &MISDKCallbackObj::uid);
    c.Field("session", &MISDKCallbackObj::session);
}

void HWSDKCallbackObj::Describe(ClassRecord<HWSDKCallbackObj>& c)
{
    c.Constructor<>();
    c.Field("msg", &HWSDKCallbackObj::msg);
    c.Field("code", &HWSDKCallbackObj::code);
    c.Field("playerId", &HWSDKCallbackObj::playerId);
    c.Field("playerLv", &HWSDKCallbackObj::playerLv);
    c.Field("isAuth", &HWSDKCallbackObj::isAuth);
    c.Field("displayName", &HWSDKCallbackObj::displayName);
}

}   // namespace startup
