/*
 * Decodes a record's payload into a message and parks it in a static map under a counted handle,
 * so that just the handle travels on. An id has to be registered before its messages are dealt
 * with, and a message stays in the map until its handle is removed.
 */
#include "net/unused/common_proto_manage.h"

#include "proto/schema.h"

namespace net {

void CommonProtoManage::RegisterMsg(int id, std::string_view type)
{
    m_typeMap[id] = &proto::FindType(type);
}

const proto::Descriptor* CommonProtoManage::GetMsgType(int id)
{
    auto found = m_typeMap.find(id);
    return found == m_typeMap.end() ? nullptr : found->second;
}

std::shared_ptr<OctetsStream> CommonProtoManage::DealProtoBufferMsg(int id, const OctetsStream& stream)
{
    constexpr std::size_t headerSize = 6;
    const proto::Descriptor* type = GetMsgType(id);
    if (!type)
        return nullptr;
    // A stream shorter than the header makes substr throw, before a handle is used up.
    std::shared_ptr<proto::Message> message = proto::Decode(type->full_name(), stream.View().substr(headerSize));
    const auto handle = static_cast<std::int32_t>(++m_lastHandle);
    m_protoMap[handle] = std::move(message);
    auto result = std::make_shared<OctetsStream>();
    result->marshal(handle);
    return result;
}

std::shared_ptr<proto::Message> CommonProtoManage::ReceiveProtoBufferMsg(int handle)
{
    auto found = m_protoMap.find(handle);
    return found == m_protoMap.end() ? nullptr : found->second;
}

}   // namespace net
