#pragma once

#include "net/bytes/octets_stream.h"

#include <unordered_map>

namespace google::protobuf {
class Descriptor;
class Message;
}   // namespace google::protobuf

namespace net {

/// Keeps messages that the host has decoded until scripts take them: a record that isn't a plain frame carries a
/// message's handle in place of its bytes. The game registers no type, and decodes in its scripts. Main thread only.
class CommonProtoManage
{
public:
    /// `type`: as proto::FindType takes it.
    static void RegisterMsg(int id, std::string_view type);
    /// Null when none is registered.
    static const google::protobuf::Descriptor* GetMsgType(int id);

    /// Decodes what follows the stream's first 6 bytes, and returns a stream with the message's handle in 4 bytes. Null
    /// for an id without a type; throws for bytes that are no message.
    static std::shared_ptr<OctetsStream> DealProtoBufferMsg(int id, const OctetsStream& stream);
    /// Null for an unknown handle.
    static std::shared_ptr<google::protobuf::Message> ReceiveProtoBufferMsg(int handle);
    static void RemoveProtoBufferMsg(int handle) { m_protoMap.erase(handle); }

private:
    inline static std::unordered_map<int, const google::protobuf::Descriptor*> m_typeMap;
    inline static std::unordered_map<int, std::shared_ptr<google::protobuf::Message>> m_protoMap;
    inline static std::uint32_t m_lastHandle = 0;
};

}   // namespace net
