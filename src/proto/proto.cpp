/*
 * Registers protobuf messages as script classes without generated code: DescribeProto walks a
 * table of names, fetches each descriptor from the schema and turns its fields into script
 * properties according to their C++ type. The classes share one C++ type, Message, so the
 * descriptor's full name is what links a message to its script class. The accessors keep raw
 * descriptor pointers, which stay valid because the schema object is never destroyed. Pushing a
 * message to a script uses the same lookup by name.
 */
#include "proto/proto.h"

#include "proto/schema.h"

#include <google/protobuf/reflection.h>

#include <algorithm>

namespace proto {

using namespace engine;
using google::protobuf::Reflection;

namespace {

struct ScriptMessage
{
    const char* name;
    bool tellsPresence = false;   // scripts ask it with HasField
};

// An entry works only if DescribeMember has a case for each of its fields. The types of records
// that scripts assign must be listed too, because the assignment looks up their class.
constexpr ScriptMessage scriptMessages[] = {
    {"ActionHitEffect", true},
    {"CastSkillInfo"},
    {"Damage", true},
    {"EffectAction", true},
    {"EntityBriefInfo", true},
    {"EntityPos"},
    {"EntityProp"},
    {"Heal"},
    {"RemoveBuff"},
    {"RingEffect", true},
    {"SCBroadCastActionHitEffects"},
    {"SCBroadCastActionUseSkill"},
    {"SCBroadCastAddBuffs"},
    {"SCBroadCastBuffTriggerEffects", true},
    {"SCBroadCastRemoveBuff"},
    {"SCBroadCastRingTriggerEffects", true},
    {"SCBroadPlayerAliveStateList"},
    {"SCBroadPlayerStateList"},
    {"SCEntityBriefInfo"},
    {"SCEntityProps", true},
    {"SkillBuff"},
    {"StateList"},
    {"TransEffect"},
    {"WorldPos"},
};

/// HasField has no answer for these, nor for required members.
constexpr std::string_view untold[] = {"msgid", "trigger_effect", "coin_attribute"};

/// Raises for a message that scripts don't see.
const ClassInfo& ScriptClassOf(const Descriptor& type)
{
    if (const ClassInfo* found = Registry::Instance().Find(type.full_name()))
        return *found;
    throw std::logic_error("scripts don't know the message " + type.full_name());
}

// T follows from the getter's return type, so GetInt32 gives std::int32_t for the list elements
// and for the value that the setter takes.
template <auto Get, auto Set>
void DescribeNumber(ClassRecord<Message>& c, const FieldDescriptor* member)
{
    using T = std::invoke_result_t<decltype(Get), const Reflection&, const Message&, const FieldDescriptor*>;
    if (member->is_repeated()) {
        // Scripts get a copy of the list: a change to it doesn't reach the message, and no setter
        // is given.
        c.Property(member->name(), [member](const Message& m) {
            auto list = m.GetReflection()->GetRepeatedFieldRef<T>(m, member);
            return std::vector<T>(list.begin(), list.end());
        });
        return;
    }
    c.Computed(
        member->name(), [member](const Message& m) { return (m.GetReflection()->*Get)(m, member); },
        [member](Message& m, T value) { (m.GetReflection()->*Set)(&m, member, value); });
    // A second property tells whether the member is present. For an optional "x" it is
    // "xSpecified"; setting it to true stores the default, setting it to false clears the member.
    if (member->is_optional()) {
        c.Computed(
            member->name() + "Specified", [member](const Message& m) { return m.GetReflection()->HasField(m, member); },
            [member](Message& m, bool specified) { SetSpecified(m, *member, specified); });
    }
}

/// Records lie inside the message that carries them: what scripts keep of it keeps all of it, and a record that is
/// assigned is copied.
void DescribeRecord(ClassRecord<Message>& c, const FieldDescriptor* member)
{
    if (member->is_repeated()) {
        c.Property(member->name(), [member](Message& m, Arguments& in, Results& out) {
            int size = m.GetReflection()->FieldSize(m, member);
            out.Open(size);
            for (int i = 0; i < size; ++i) {
                // The element itself is referenced, not a copy, so what a script changes in it
                // changes the carrying message.
                PushReference(in, out, *m.GetReflection()->MutableRepeatedMessage(&m, member, i), false);
                // Script lists count from 1, protobuf's repeated fields from 0.
                out.Put(i + 1);
            }
            out.Close();
        });
        return;
    }
    c.Computed(
        member->name(),
        [member](Message& m, Arguments& in, Results& out) {
            // The check has to come first: MutableMessage creates an absent record, so a mere read
            // would make the member present and it would be encoded.
            if (m.GetReflection()->HasField(m, member))
                PushReference(in, out, *m.GetReflection()->MutableMessage(&m, member), false);
            else
                out.Nil();
        },
        [member](Message& m, Arguments& in, Results&) {
            // The class is looked up when the assignment runs, not while members are described, so
            // a record type may stand later in the table than the message that carries it. An
            // assignment without a record clears the member.
            if (const ObjectRef* record = in.Object(2, ScriptClassOf(*member->message_type())))
                m.GetReflection()->MutableMessage(&m, member)->CopyFrom(*static_cast<const Message*>(record->Get()));
            else
                m.GetReflection()->ClearField(&m, member);
        });
}

void DescribeMember(ClassRecord<Message>& c, const FieldDescriptor* member)
{
    switch (member->cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
        return DescribeNumber<&Reflection::GetInt32, &Reflection::SetInt32>(c, member);
    case FieldDescriptor::CPPTYPE_UINT32:
        return DescribeNumber<&Reflection::GetUInt32, &Reflection::SetUInt32>(c, member);
    case FieldDescriptor::CPPTYPE_INT64:
        return DescribeNumber<&Reflection::GetInt64, &Reflection::SetInt64>(c, member);
    case FieldDescriptor::CPPTYPE_FLOAT:
        return DescribeNumber<&Reflection::GetFloat, &Reflection::SetFloat>(c, member);
    case FieldDescriptor::CPPTYPE_DOUBLE:
        return DescribeNumber<&Reflection::GetDouble, &Reflection::SetDouble>(c, member);
    case FieldDescriptor::CPPTYPE_MESSAGE:
        return DescribeRecord(c, member);
    // Bool, string, enumeration and uint64 members end here, and they do so while classes are
    // being registered, not when a script first touches the member.
    default:
        throw std::logic_error("scripts have no form for the type of " + member->full_name());
    }
}

/// Whether a member is there; nothing for a name that has no answer.
OrNothing<bool> HasField(const Message& message, const std::string& name)
{
    const FieldDescriptor* member = message.GetDescriptor()->FindFieldByName(name);
    if (!member || member->is_required() || std::ranges::count(untold, name))
        return {};
    // Repeated members count as present even when empty. The test must come first, since the
    // library's HasField accepts only singular fields.
    return member->is_repeated() || message.GetReflection()->HasField(message, member);
}

}   // namespace

void DescribeProto(script::ScriptRegistry& r)
{
    for (const ScriptMessage& message : scriptMessages) {
        // FindType completes the name, so "Damage" is registered as "ftproto.Damage", the full
        // name by which ScriptClassOf finds it again.
        const Descriptor& type = FindType(message.name);
        r.Class<Message>(type.full_name(), [&](ClassRecord<Message>& c) {
            for (int i = 0; i < type.field_count(); ++i)
                DescribeMember(c, type.field(i));
            if (message.tellsPresence)
                c.Method("HasField", HasField);
        });
    }
}

}   // namespace proto

void engine::Marshal<std::shared_ptr<google::protobuf::Message>>::Push(
    Results& out, const std::shared_ptr<google::protobuf::Message>& message)
{
    // A null pointer becomes nil. Otherwise the script object shares ownership of the message, and
    // a type that isn't registered raises.
    if (message)
        out.Push(ObjectRef::Shared(proto::ScriptClassOf(*message->GetDescriptor()), message));
    else
        out.Nil();
}
