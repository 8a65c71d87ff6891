/*
 * Looks up message types and enumeration constants in a schema compiled into the program, and
 * creates, decodes and encodes messages through reflection. Each lookup goes through one Schema
 * object, which adds further files to its descriptor pool only while the name is still unknown.
 * Messages come from a dynamic factory in the same object, so pool and factory must outlive them.
 * Encode fills in unset required members on a copy before it writes, while Decode tolerates their
 * absence.
 */
#include "proto/schema.h"

#include "engine/core/log.h"

#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/dynamic_message.h>
#include <google/protobuf/util/delimited_message_util.h>

#include <mutex>
#include <stdexcept>

namespace proto {

using google::protobuf::DescriptorPool;
using google::protobuf::Reflection;

namespace {

/// The descriptors of all files in schema/, as one message of the library's own.
constexpr unsigned char compiledSchema[] = {
#include "compiled_schema.inc"
};

/// Reads the files one after the other, until what is asked for turns up: what scripts see lies in the first two, and
/// the long enumerations come last.
class Schema
{
public:
    /// Lives as long as the process: scripts may hold messages to the very end.
    static Schema& Instance()
    {
        static Schema& schema = *new Schema;
        return schema;
    }

    template <class T>
    const T& Find(std::string_view name, const T* (DescriptorPool::*find)(const std::string&) const)
    {
        std::string fullName(name);
        // "CSMove" is looked up as "ftproto.CSMove"; a name with a dot, such as "ftcfg.WorldPos",
        // is taken as it is.
        if (name.find('.') == std::string_view::npos)
            fullName.insert(0, "ftproto.");
        // The lock covers lookup and reading together, because ReadFile moves the shared stream
        // and adds to the pool.
        std::lock_guard lock(m_mutex);
        for (;;) {
            if (const T* found = (m_pool.*find)(fullName))
                return *found;
            // A name that doesn't exist costs the reading of all remaining files before this
            // throws.
            if (!ReadFile())
                throw std::invalid_argument("the schema has no " + fullName);
        }
    }

    // The factory keeps one prototype per type and the new message relies on its type data. The
    // caller owns the message.
    Message* New(const Descriptor& type) { return m_factory.GetPrototype(&type)->New(); }

private:
    Schema()
    {
        // The library's own messages go to the engine's log, as warnings whatever their level.
        google::protobuf::SetLogHandler(
            [](google::protobuf::LogLevel, const char*, int, const std::string& text) { engine::Log::Warning(text); });
    }

    bool ReadFile()
    {
        google::protobuf::FileDescriptorProto file;
        // Each file is stored as a tag, a length and its bytes. ReadTag consumes the tag and gives
        // 0 at the end of the data, which ends the search in Find. BuildFile fails for a file
        // whose imports aren't in the pool yet, so a file must come after those it imports.
        return m_files.ReadTag() && google::protobuf::util::ParseDelimitedFromCodedStream(&file, &m_files, nullptr) &&
               m_pool.BuildFile(file);
    }

    std::mutex m_mutex;
    google::protobuf::io::CodedInputStream m_files{compiledSchema, sizeof(compiledSchema)};
    DescriptorPool m_pool;
    google::protobuf::DynamicMessageFactory m_factory;
};

/// Stores the value that an absent member reads as.
void StoreDefault(Message& message, const FieldDescriptor& member)
{
    // Setting a member marks it as present even when the value equals its default; that is the
    // whole effect wanted here.
    const Reflection& reflection = *message.GetReflection();
    switch (member.cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
        return reflection.SetInt32(&message, &member, member.default_value_int32());
    case FieldDescriptor::CPPTYPE_INT64:
        return reflection.SetInt64(&message, &member, member.default_value_int64());
    case FieldDescriptor::CPPTYPE_UINT32:
        return reflection.SetUInt32(&message, &member, member.default_value_uint32());
    case FieldDescriptor::CPPTYPE_UINT64:
        return reflection.SetUInt64(&message, &member, member.default_value_uint64());
    case FieldDescriptor::CPPTYPE_FLOAT:
        return reflection.SetFloat(&message, &member, member.default_value_float());
    case FieldDescriptor::CPPTYPE_DOUBLE:
        return reflection.SetDouble(&message, &member, member.default_value_double());
    case FieldDescriptor::CPPTYPE_BOOL:
        return reflection.SetBool(&message, &member, member.default_value_bool());
    case FieldDescriptor::CPPTYPE_STRING:
        return reflection.SetString(&message, &member, member.default_value_string());
    case FieldDescriptor::CPPTYPE_MESSAGE:
        // This only makes an empty record present. Its own required members are still unset, and
        // Complete fills them when it descends.
        reflection.MutableMessage(&message, &member);
        return;
    case FieldDescriptor::CPPTYPE_ENUM:
        return;   // no member has this type: see enumerations.proto
    }
}

/// Stores the defaults of the required members that are unset, also in the records that the message carries.
void Complete(Message& message)
{
    const Reflection& reflection = *message.GetReflection();
    const Descriptor& type = *message.GetDescriptor();
    for (int i = 0; i < type.field_count(); ++i) {
        const FieldDescriptor* member = type.field(i);
        // This must precede the descent below: a required record that was absent is created here,
        // then found present and completed in the same pass. Optional records that are absent stay
        // absent.
        if (member->is_required() && !reflection.HasField(message, member))
            StoreDefault(message, *member);
        if (member->cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE)
            continue;
        if (!member->is_repeated()) {
            if (reflection.HasField(message, member))
                Complete(*reflection.MutableMessage(&message, member));
        } else {
            for (int j = 0; j < reflection.FieldSize(message, member); ++j)
                Complete(*reflection.MutableRepeatedMessage(&message, member, j));
        }
    }
}

}   // namespace

const Descriptor& FindType(std::string_view name)
{
    return Schema::Instance().Find(name, &DescriptorPool::FindMessageTypeByName);
}

std::shared_ptr<Message> New(std::string_view type)
{
    // The factory hands out a raw pointer that the caller must delete; the shared pointer takes
    // that over.
    return std::shared_ptr<Message>(Schema::Instance().New(FindType(type)));
}

std::shared_ptr<Message> Decode(std::string_view type, std::string_view bytes)
{
    std::shared_ptr<Message> message = New(type);
    // The ordinary parse would also fail for missing required members; the partial one fails only
    // for malformed bytes.
    if (!message->ParsePartialFromArray(bytes.data(), static_cast<int>(bytes.size())))
        throw std::invalid_argument("a message " + message->GetTypeName() + " was expected, " +
                                    std::to_string(bytes.size()) + " bytes came that are none");
    return message;
}

std::string Encode(const Message& message)
{
    // IsInitialized also looks into carried records, so a complete message is written without a
    // copy.
    if (message.IsInitialized())
        return message.SerializeAsString();
    // The defaults go into a copy, so the caller's message keeps its absent members absent.
    std::unique_ptr<Message> complete(message.New());
    complete->CopyFrom(message);
    Complete(*complete);
    return complete->SerializeAsString();
}

void SetSpecified(Message& message, const FieldDescriptor& member, bool specified)
{
    const Reflection& reflection = *message.GetReflection();
    // A member that is already present keeps its value. Bytes are recognised by type(), because
    // cpp_type() is the same for bytes and strings.
    if (!specified)
        reflection.ClearField(&message, &member);
    else if (!reflection.HasField(message, &member) && member.type() != FieldDescriptor::TYPE_BYTES)
        StoreDefault(message, member);
}

int Constant(std::string_view name)
{
    // Protobuf places constants beside their enumeration, not inside it, so "ERR_OK" becomes
    // "ftproto.ERR_OK" without the enumeration's name.
    return Schema::Instance().Find(name, &DescriptorPool::FindEnumValueByName).number();
}

}   // namespace proto
