#pragma once

#include "engine/core/classes/marshal.h"

#include <google/protobuf/message.h>

#include <memory>
#include <string>
#include <string_view>

// The messages and records in schema/, without generated code: the client carries the compiled schema, reads it when a
// message is first asked for, and reaches members through the library's reflection.
namespace proto {

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

/// A message or record by its name: "CSMove", or "ftcfg.WorldPos" where the package isn't ftproto. Raises for one that
/// the schema doesn't have.
const Descriptor& FindType(std::string_view name);

/// A new message, all members unset.
std::shared_ptr<Message> New(std::string_view type);

/// Raises for bytes that are no message at all. Required members may be missing, and fields that the schema doesn't
/// know are kept: they are encoded again.
std::shared_ptr<Message> Decode(std::string_view type, std::string_view bytes);

/// Required members are always written, as 0 or empty where they are unset.
std::string Encode(const Message& message);

/// Makes an absent member present with the value that it reads as, or a present one absent. Absent bytes read as none,
/// so they stay absent.
void SetSpecified(Message& message, const FieldDescriptor& member, bool specified);

/// The number of an enumeration's constant: "EMsgID_CS_MOVE", "ERR_OK". Raises for one that the schema doesn't have.
int Constant(std::string_view name);

}   // namespace proto

/// Host functions may return messages of the classes that scripts know.
template <>
struct engine::Marshal<std::shared_ptr<google::protobuf::Message>>
{
    static constexpr ValueKind kind = ValueKind::Object;
    static void Push(Results& out, const std::shared_ptr<google::protobuf::Message>& message);
};
