/*
 * Holds the message layer to exact bytes in both directions and to the behaviour that scripts see.
 * Most tests build a message from protobuf's text form with FromText, pass it through Encode or
 * Decode, and compare hex text or the printed message. Expected bytes are written out by hand or
 * taken from protoc, so a mistake made alike in Encode and Decode still shows; a generated round
 * trip then covers the types that the tables leave out. The script tests share one script state,
 * which their fixture starts once.
 */
#include "proto/proto.h"
#include "proto/schema.h"
#include "script_chunks.h"

#include <google/protobuf/text_format.h>
#include <google/protobuf/util/message_differencer.h>

namespace proto {
namespace {

using google::protobuf::Reflection;

// Writes each byte as a space and two digits, then cuts the first space, so bytes 8 and 1 give "08
// 01". The loop variable has to be unsigned: a negative char would print as FFFFFFxx and not fit
// the four characters of the buffer. Empty input is returned as it is, because substr(1) would
// throw.
std::string ToHex(std::string_view bytes)
{
    std::string text;
    for (unsigned char byte : bytes) {
        char digits[4];
        std::snprintf(digits, sizeof digits, " %02X", byte);
        text += digits;
    }
    return text.empty() ? text : text.substr(1);
}

// Reads numbers in base 16 up to the end or the first word that is none; what follows such a word
// is dropped without an error, so a typing mistake in a table shortens the input.
std::string FromHex(const std::string& text)
{
    std::string bytes;
    std::istringstream in(text);
    for (int byte; in >> std::hex >> byte;)
        bytes += static_cast<char>(byte);
    return bytes;
}

/// A message out of the library's text form; required members may be missing.
std::shared_ptr<Message> FromText(const char* type, const std::string& members)
{
    std::shared_ptr<Message> message = New(type);
    google::protobuf::TextFormat::Parser parser;
    // Without this the parser refuses a text that leaves out a required member, and many cases
    // here do so on purpose.
    parser.AllowPartialMessage(true);
    // A failed parse is reported but does not stop the test: the caller goes on with whatever was
    // filled in.
    EXPECT_TRUE(parser.ParseFromString(members, message.get())) << type << ": " << members;
    return message;
}

TEST(Messages, AreEncodedByTheRulesThatServersExpect)
{
    struct Case
    {
        const char* type;
        const char* members;
        const char* bytes;
    };
    // A field starts with its number times 8 plus its wire type: 10 is field 2 as a varint, 1A
    // field 3 with a length. Varints carry 7 bits a byte, lowest first, so 300 is AC 02. A plain
    // -1 is widened to 64 bits and takes ten bytes, while cfg_id is zigzag coded and needs only
    // 01. In EntityPos the length 0F covers three floats of 5 bytes each, written even though pos
    // was never set.
    static const Case cases[] = {
        // Required members are always written, the id only when it was set.
        {"SCPong", "", "10 00"},
        {"SCPong", "msgid: 11101 time: 300", "08 DD 56 10 AC 02"},
        {"CSNewerGuide", "", "10 00 18 00"},
        {"CSEnterGame", "", "10 00 1A 00"},
        {"SCBroadPlayerStateList", "guid: 5", "10 00 18 05 22 00"},
        {"EntityPos", "dir: 1", "0A 0F 0D 00 00 00 00 15 00 00 00 00 1D 00 00 00 00 15 00 00 80 3F"},
        {"CSPlayerKVStorage", "misc_data { value: 2 }", "10 00 1A 04 08 00 10 02"},
        // An optional member is written when it was set, whatever its value.
        {"Damage", "damage: 1", "08 01"},
        {"Damage", "damage: 1 absorb: 0", "08 01 10 00"},
        {"Damage", "damage: 1 absorb: -1", "08 01 10 FF FF FF FF FF FF FF FF FF 01"},
        {"DeviceInfo", "device_id: ''", "12 00"},
        // The forms of numbers; a list has a field for each element.
        {"PropAdd", "val: 1 cfg_id: -1", "08 00 10 00 19 00 00 00 00 00 00 F0 3F 20 01"},
        {"StateList", "states: [1, 2]", "08 01 08 02"},
        // Map blocks leave out what is 0.
        {"PbLocal.MBlockIdxData", "x: 0", ""},
        {"PbLocal.MBlockIdxData", "x: 0 y: 3 block {}", "18 03 2A 00"},
    };
    for (const Case& c : cases)
        EXPECT_EQ(ToHex(Encode(*FromText(c.type, c.members))), c.bytes) << c.type << ": " << c.members;
}

TEST(Messages, AreDecodedWhateverArrives)
{
    struct Case
    {
        const char* type;
        std::string bytes;
        const char* members;   // null: the bytes are refused
    };
    // Members may come in any order, the last value of a single one wins, and a record that comes
    // twice is merged. FF FF FF FF 1F has 33 one bits, of which the low 32 give -1. Lists are read
    // packed or not, and text keeps bytes that are not UTF-8. Refused are a missing value, field
    // number 0, an end of group without a start, a varint of more than ten bytes, lengths past the
    // end (one of them 2147483647) and a float cut off inside its record.
    static const Case cases[] = {
        {"Damage", "", ""},
        {"Damage", "10 05 08 01", "damage: 1 absorb: 5"},
        {"Damage", "08 01 08 02", "damage: 2"},
        {"Damage", "08 FF FF FF FF 1F", "damage: -1"},
        {"SCLeaveGame", "10 9F 8D 06", "errcode: 99999"},
        {"CSSendPosition", "12 05 0D 00 00 80 3F 12 05 15 00 00 00 40", "pos { x: 1 y: 2 }"},
        {"StateList", "0A 02 01 02 08 03", "states: [1, 2, 3]"},
        {"DeviceInfo", "12 02 FF 41", "device_id: '\\377A'"},
        {"Damage", "08", nullptr},
        {"Damage", "00 00", nullptr},
        {"Damage", "0C", nullptr},
        {"Damage", "08 FF FF FF FF FF FF FF FF FF FF 01", nullptr},
        {"EntityPos", "0A 7F 0D", nullptr},
        {"EntityPos", "0A FF FF FF FF 07 0D", nullptr},
        {"EntityPos", "0A 03 0D 00 00", nullptr},
    };
    for (const Case& c : cases) {
        if (c.members) {
            // The printed form lists just the members that are present, so an absent member does
            // not pass for one that holds its default.
            EXPECT_EQ(Decode(c.type, FromHex(c.bytes))->DebugString(), FromText(c.type, c.members)->DebugString())
                << c.type << ": " << c.bytes;
        } else {
            EXPECT_THROW(Decode(c.type, FromHex(c.bytes)), std::invalid_argument) << c.type << ": " << c.bytes;
        }
    }

    // Items lie in items, but not so deep that reading them would take the stack.
    std::string chain;
    // Built from the inside out: each round wraps the bytes so far as field 30 of a new item.
    // Adding them as an unknown field avoids parsing them here, and the partial form is needed
    // because no required member is set. Decode must stop at its depth limit and throw.
    for (int i = 0; i < 1000; ++i) {
        std::shared_ptr<Message> outer = New("ItemInst");
        outer->GetReflection()->MutableUnknownFields(outer.get())->AddLengthDelimited(30, chain);
        chain = outer->SerializePartialAsString();
    }
    EXPECT_THROW(Decode("ItemInst", chain), std::invalid_argument);
}

// 78 05 is field 15, unknown to Damage. 12 01 41 is field 2, the number absorb, but sent as text.
// Both come out unchanged and in their old order after 08 01.
TEST(Messages, KeepFieldsThatTheSchemaDoesNotKnow)
{
    // Behind the members, also a known number with a value of another form.
    EXPECT_EQ(ToHex(Encode(*Decode("Damage", FromHex("78 05 08 01 12 01 41")))), "08 01 78 05 12 01 41");
}

TEST(Messages, DesignTablesAreReadAndWrittenAsToolsDo)
{
    struct Case
    {
        const char* type;
        std::string row;
        const char* bytes;   // from protoc --encode, with a schema of its own whose rows have a further field 99
    };
    // Nearly every value repeats its own field number (next_skill:3, point:5.5), so two members
    // with swapped numbers would show; flags cannot do this. The id -7 takes ten bytes, while
    // item_id 4000000000, too big for a signed 32-bit number, takes five. Each row ends in 9A 06
    // 01 6E, which is field 99 with the text n, counted in the length of the row.
    const Case cases[] = {
        {"FGame.SkillConfig",
         "id:-7 name:'t2' next_skill:3 skill_level:4 point:5.5 is_channel:true channel_time:7.5 target_type:8 "
         "work_when:9 cd_time:10.5 cast_distance:11.5 cast_swing_time:12.5 cast_stiff_time:13.5 "
         "cast_back_swing_time:14.5 magic_performance_id:'t15' move_type:16 move_point:17.5 move_distance:18.5 "
         "move_time:19.5 tips:'t20' logic_type_1:21 logic_time_1:22.5 logic_id_1:23 logic_type_2:24 "
         "logic_time_2:25.5 logic_id_2:26 logic_type_3:27 logic_time_3:28.5 logic_id_3:29 logic_type_4:30 "
         "logic_time_4:31.5 logic_id_4:32 logic_type_5:33 logic_time_5:34.5 logic_id_5:35 logic_type_6:36 "
         "logic_time_6:37.5 logic_id_6:38 logic_type_7:39 logic_time_7:40.5 logic_id_7:41 logic_type_8:42 "
         "logic_time_8:43.5 logic_id_8:44 logic_type_9:45 logic_time_9:46.5 logic_id_9:47 logic_type_10:48 "
         "logic_time_10:49.5 logic_id_10:50 logic_type_11:51 logic_time_11:52.5 logic_id_11:53 logic_type_12:54 "
         "logic_time_12:55.5 logic_id_12:56",
         "0A F0 01 08 F9 FF FF FF FF FF FF FF FF 01 12 02 74 32 18 03 20 04 2D 00 00 B0 40 30 01 3D 00 00 F0 40 40 "
         "08 48 09 55 00 00 28 41 5D 00 00 38 41 65 00 00 48 41 6D 00 00 58 41 75 00 00 68 41 7A 03 74 31 35 80 01 "
         "10 8D 01 00 00 8C 41 95 01 00 00 94 41 9D 01 00 00 9C 41 A2 01 03 74 32 30 A8 01 15 B5 01 00 00 B4 41 B8 "
         "01 17 C0 01 18 CD 01 00 00 CC 41 D0 01 1A D8 01 1B E5 01 00 00 E4 41 E8 01 1D F0 01 1E FD 01 00 00 FC 41 "
         "80 02 20 88 02 21 95 02 00 00 0A 42 98 02 23 A0 02 24 AD 02 00 00 16 42 B0 02 26 B8 02 27 C5 02 00 00 22 "
         "42 C8 02 29 D0 02 2A DD 02 00 00 2E 42 E0 02 2C E8 02 2D F5 02 00 00 3A 42 F8 02 2F 80 03 30 8D 03 00 00 "
         "46 42 90 03 32 98 03 33 A5 03 00 00 52 42 A8 03 35 B0 03 36 BD 03 00 00 5E 42 C0 03 38 9A 06 01 6E"},
        {"FGame.BuffConfig",
         "id:-7 name:'t2' desc:'t3' icon:'t4' visuable:false exist_time:6 group_id:7 group_weight:8 live_style:9 "
         "max_layers:10 clear_type:false clear_by_scene:true clear_when_dead:false clear_when_logout:true "
         "eff_type_1:15 cast_num_1:16 cast_frequence_1:17 eff_type_2:18 cast_num_2:19 cast_frequence_2:20 "
         "eff_type_3:21 cast_num_3:22 cast_frequence_3:23 eff_type_4:24 cast_num_4:25 cast_frequence_4:26 "
         "eff_type_5:27 cast_num_5:28 cast_frequence_5:29",
         "0A 5B 08 F9 FF FF FF FF FF FF FF FF 01 12 02 74 32 1A 02 74 33 22 02 74 34 28 00 30 06 38 07 40 08 48 09 "
         "50 0A 58 00 60 01 68 00 70 01 78 0F 80 01 10 88 01 11 90 01 12 98 01 13 A0 01 14 A8 01 15 B0 01 16 B8 01 "
         "17 C0 01 18 C8 01 19 D0 01 1A D8 01 1B E0 01 1C E8 01 1D 9A 06 01 6E"},
        {"FGame.BuffEffectConfig",
         "id:-7 name:'t2' desc:'t3' effect_type:4 param1:5.5 param2:6.5 param3:7.5 param4:8.5",
         "0A 2D 08 F9 FF FF FF FF FF FF FF FF 01 12 02 74 32 1A 02 74 33 20 04 2D 00 00 B0 40 35 00 00 D0 40 3D 00 "
         "00 F0 40 45 00 00 08 41 9A 06 01 6E"},
        {"FGame.SkillConditionConfig",
         "id:-7 desc:'t2' effect_target:3 range_type:4 range_para1:5.5 range_para2:6.5 range_para3:7.5 "
         "range_para4:8.5 range_para5:9.5 target_num:10 hit_rate:11 atk_lv:12 am_beaten:'t13' beaten_time:14 "
         "am_dead:'t15' beaten_am1:'t16' beaten_am2:'t17' beat_back_type:18 beat_back_chance:19.5 beat_dis:20.5 "
         "beat_back_move_time:21.5 hit_buff1:22 hit_buff_chance1:23.5 hit_buff2:24 hit_buff_chance2:25.5 "
         "hit_buff3:26 hit_buff_chance3:27.5",
         "0A 7E 08 F9 FF FF FF FF FF FF FF FF 01 12 02 74 32 18 03 20 04 2D 00 00 B0 40 35 00 00 D0 40 3D 00 00 F0 "
         "40 45 00 00 08 41 4D 00 00 18 41 50 0A 58 0B 60 0C 6A 03 74 31 33 70 0E 7A 03 74 31 35 82 01 03 74 31 36 "
         "8A 01 03 74 31 37 90 01 12 9D 01 00 00 9C 41 A5 01 00 00 A4 41 AD 01 00 00 AC 41 B0 01 16 BD 01 00 00 BC "
         "41 C0 01 18 CD 01 00 00 CC 41 D0 01 1A DD 01 00 00 DC 41 9A 06 01 6E"},
        {"FGame.ItemDataConfig",
         "item_id:4000000000 item_name:'t2' item_desc:'t3' stack_max:4 need_level:5 item_type:6 item_sub_type:7 "
         "item_color:8",
         "0A 1C 08 80 D0 AC F3 0E 12 02 74 32 1A 02 74 33 20 04 28 05 30 06 38 07 40 08 9A 06 01 6E"},
    };
    for (const Case& c : cases) {
        const std::shared_ptr<Message> table = Decode(c.type, FromHex(c.bytes));
        EXPECT_TRUE(table->IsInitialized()) << c.type;
        // Has to come before the unknown fields are discarded, as the bytes include field 99. The
        // text comparison below needs them gone, because FromText cannot produce them.
        EXPECT_EQ(ToHex(Encode(*table)), c.bytes);
        table->DiscardUnknownFields();
        EXPECT_EQ(table->DebugString(), FromText(c.type, "items {" + c.row + "}")->DebugString());
        EXPECT_EQ(Encode(*New(c.type)), "");
    }
}

TEST(Messages, MembersBecomePresentAndAbsent)
{
    // Returns the message as text after the change, so presence can be seen. A member made present
    // takes its default (13008 for msgid), but one that already has a value keeps it, like level:
    // 3. Asking for guild_name changes nothing.
    auto specify = [](Message& message, const char* member, bool specified) {
        SetSpecified(message, *message.GetDescriptor()->FindFieldByName(member), specified);
        return message.ShortDebugString();
    };
    std::shared_ptr<Message> move = New("CSMove");
    EXPECT_EQ(specify(*move, "msgid", true), "msgid: 13008");
    EXPECT_EQ(specify(*move, "msgid", false), "");
    std::shared_ptr<Message> player = FromText("PlayerBriefInfo", "level: 3");
    EXPECT_EQ(specify(*player, "level", true), "level: 3");
    EXPECT_EQ(specify(*player, "channel_uid", true), "level: 3 channel_uid: \"\"");
    EXPECT_EQ(specify(*player, "guild_name", true), "level: 3 channel_uid: \"\"");
    EXPECT_EQ(specify(*FromText("BaseAttribute", ""), "op_type", true), "op_type: 1");
}

/// Gives every member a value of its own, down to the records in records.
void Fill(Message& message, int& next, int depth)
{
    const Reflection& reflection = *message.GetReflection();
    for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
        const FieldDescriptor* member = message.GetDescriptor()->field(i);
        if (member->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) {
            // Types can contain themselves, as ItemInst does, so the depth ends the recursion;
            // records below it stay absent.
            if (depth > 0)
                Fill(member->is_repeated() ? *reflection.AddMessage(&message, member)
                                           : *reflection.MutableMessage(&message, member),
                     next, depth - 1);
            continue;
        }
        bool isText = member->cpp_type() == FieldDescriptor::CPPTYPE_STRING;
        bool isFlag = member->cpp_type() == FieldDescriptor::CPPTYPE_BOOL;
        // Going through the text form lets one call serve all kinds of numbers, and for a list it
        // appends one element. The counter is shared by reference, so numbers and texts differ
        // throughout and a mix-up of two members is noticed; flags are simply true.
        std::string value = isText ? "'" + std::to_string(next) + "'" : isFlag ? "true" : std::to_string(next);
        ++next;
        EXPECT_TRUE(google::protobuf::TextFormat::ParseFieldValueFromString(value, member, &message)) << value;
    }
}

TEST(Messages, EveryMemberOfEveryMessageSurvivesTheWay)
{
    int values = 1;
    // One message out of each file.
    for (const char* name :
         {"CSPing", "SCDelEntity", "CSMove", "ItemInst", "AdventureInfo", "ftcfg.WorldPos", "PbLocal.MTerrainData"}) {
        // The named message only leads to its file; the loop then takes all the top-level types in
        // it, so new ones are covered without a change here.
        const google::protobuf::FileDescriptor* file = FindType(name).file();
        for (int i = 0; i < file->message_type_count(); ++i) {
            const std::string& type = file->message_type(i)->full_name();
            std::shared_ptr<Message> message = New(type);
            Fill(*message, values, 4);
            // Equals also compares presence, so a member that is lost fails even if its value was
            // the default.
            EXPECT_TRUE(google::protobuf::util::MessageDifferencer::Equals(*Decode(type, Encode(*message)), *message))
                << type;
        }
    }
}

TEST(Messages, UnknownNamesRaise)
{
    EXPECT_EQ(Constant("EMsgID_SC_VOICE_CHAT_ASK_GUILD_CHANNEL_BOARDINFO_RSP"), 32223);
    EXPECT_EQ(Constant("PbLocal.MBlock_Water"), 1);
    EXPECT_THROW(Constant("ERR_NONE_SUCH"), std::invalid_argument);
    EXPECT_THROW(New("CSNoneSuch"), std::invalid_argument);
}

// Starts the scripts once for the whole suite, so globals that one chunk sets are visible to later
// ones. Message hands FromText to scripts, and the function new wraps it, with empty text when no
// members are given; it can be defined only after StartScripts.
class ScriptMessagesTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        script::StartScripts([](script::ScriptRegistry& r) {
            DescribeProto(r);
            r.Table("GameUtil").Function("Message", [](std::string type, std::string members) {
                return FromText(type.c_str(), members);
            });
        });
        script::RunChunk("function new(type, members) return GameUtil.Message(type, members or '') end");
    }
};

TEST_F(ScriptMessagesTest, WhatScriptsDoWithMessages)
{
    // Numbers are cut towards zero: -7.9 becomes -7, and the absent absorb adds 0, hence "-70".
    // Clearing expSpecified also resets exp to 0. Assigning a record copies its content into the
    // one already there, so old sees the new x and 7 + 7 gives 14; assigning nil leaves old
    // readable, with defaults. HasField is true for a list even when it is empty, and returns no
    // value at all for msgid.
    script::CheckChunks({
        {"local d = new('Damage') d.damage = -7.9 return d.damage .. d:get_absorb()", "-70"},
        {"local p = new('WorldPos') p.x = 0.1 return p.x == 0.1 or math.abs(p.x - 0.1) < 1e-8", "true"},
        {"local b = new('SkillBuff') b.begin_time = 2^53 return b.begin_time == 2^53", "true"},
        {"local s = new('SCEntityProps') return s.msgid .. tostring(s.msgidSpecified)", "12011false"},
        {"local s = new('SCEntityProps') s.msgidSpecified = true return tostring(s.msgidSpecified)", "true"},
        {"local s = new('SCEntityProps') s.level = 0 s.exp = 1 s.expSpecified = false "
         "return tostring(s.levelSpecified) .. s.exp",
         "true0"},

        // Lists are new tables each time; the records in them are the message's own.
        {"local l = new('StateList', 'states: [4, 5]') l.states[1] = 9 return table.concat(l.states, ' ')", "4 5"},
        {"local s = new('SCEntityProps', 'props { value: 1 } props { value: 2 }') s.props[2].value = 3 "
         "return #s.props .. s.props[2].value",
         "23"},
        {"new('StateList').states = {1}", "error: no property to set: states +"},

        // A record lies in its message and keeps it.
        {"local e = new('EntityPos', 'pos { x: 1 }') e.pos.x = 2 return tostring(e.pos == e.pos) .. e.pos.x", "true2"},
        {"local p = new('EntityPos', 'pos { x: 5 }').pos collectgarbage() collectgarbage() return p.x", "5"},
        {"return new('EntityPos').pos", "nil"},
        {"local e, p = new('EntityPos', 'pos { x: 1 }'), new('WorldPos', 'x: 7') local old = e.pos e.pos = p "
         "e.pos = e.pos return e.pos.x + old.x",
         "14"},
        {"local r = new('RingEffect', 'effect { heal { heal: 1 } }') local old = r.effect.heal r.effect = nil "
         "return tostring(r.effect) .. old.heal",
         "nil0"},

        {"local f = new('SCEntityProps', 'level: 0') return tostring(f:HasField('props')) .. "
         "tostring(f:HasField('level')) .. tostring(f:HasField('exp'))",
         "truetruefalse"},
        {"return select('#', new('SCEntityProps'):HasField('msgid'))", "0"},
        {"return select('#', new('SCBroadCastRingTriggerEffects'):HasField('trigger_effect'))", "0"},
        {"return tostring(mtWorldPos.HasField)", "nil"},

        {"mtDamage.get_damage(nil)", "error: nullobj call +"},
        {"mtDamage.get_damage(new('Heal'))", "error: nullobj call +"},
        {"new('EntityPos').pos = new('Heal')", "error: a WorldPos was expected as argument 2, a Heal came +"},
    });
}

TEST_F(ScriptMessagesTest, EveryNumberOfEveryMessageIsReadAndWritten)
{
    // Finds members by their setters in the metatable. Lists have no setter, and absent records
    // read as nil, so both are passed over; a number counts even at 0, which is true in Lua. The
    // total of 83 proves that the loop did not skip members unnoticed, and has to change when a
    // listed type gains or loses a number.
    script::CheckChunks({
        {"local numbers = 0 "
         "for name in ([[ActionHitEffect CastSkillInfo Damage EffectAction EntityBriefInfo EntityPos EntityProp Heal "
         "RemoveBuff RingEffect SCBroadCastActionHitEffects SCBroadCastActionUseSkill SCBroadCastAddBuffs "
         "SCBroadCastBuffTriggerEffects SCBroadCastRemoveBuff SCBroadCastRingTriggerEffects "
         "SCBroadPlayerAliveStateList SCBroadPlayerStateList SCEntityBriefInfo SCEntityProps SkillBuff StateList "
         "TransEffect WorldPos]]):gmatch('%a+') do "
         "  local message, value = new(name), 0 "
         "  for setter in pairs(_G['mt' .. name]) do "
         "    local member = setter:match('^set_(.*)') "
         "    if member and not member:find('Specified') and message[member] then "
         "      value = value + 1 message[member] = value numbers = numbers + 1 "
         "      assert(message[member] == value, member) "
         "    end "
         "  end "
         "end return numbers",
         "83"},
        {"local names = {} for name in pairs(mtCastSkillInfo) do names[#names + 1] = name end table.sort(names) "
         "return table.concat(names, ' ')",
         "get_caster_guid get_caster_pos get_extra_list get_skill_id get_target_guid get_target_guidSpecified "
         "get_target_pos set_caster_guid set_caster_pos set_skill_id set_target_guid set_target_guidSpecified "
         "set_target_pos unbind"},
    });
}

}   // namespace
}   // namespace proto
