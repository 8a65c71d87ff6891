/*
 * Cuts received bytes into whole frames and leaves an incomplete last one in the stream for the
 * next call. Begin marks a frame's start, Rollback returns to it, Commit lets the frame go.
 */
#include "net/sessions/common_data.h"

#include "engine/core/log.h"

namespace net {

bool CommonData::Decode(OctetsStream& ism, std::vector<CommonData>& frames)
{
    constexpr std::uint32_t wordSize = 4;
    while (ism.remain() >= static_cast<int>(wordSize)) {
        ism.Begin();
        const auto length = ism.unmarshal<std::uint32_t>();
        // The length counts the id but not itself: a body of 10 bytes announces 14, and the frame
        // takes 18.
        if (length < wordSize || length > MaxSize - wordSize) {
            Log::Error("a frame of " + std::to_string(wordSize) + " to " + std::to_string(MaxSize - wordSize) +
                       " bytes was expected, " + std::to_string(length) + " were announced");
            return false;
        }
        if (ism.remain() < static_cast<int>(length)) {
            ism.Rollback();
            break;
        }
        const auto id = ism.unmarshal<std::uint32_t>();
        // Back to the length word, so that the copy holds the header too.
        ism.Rollback();
        frames.push_back({.proto_id = id, .m_os = std::make_shared<OctetsStream>(ism.ReadBytes(wordSize + length))});
        ism.Commit();
    }
    return true;
}

}   // namespace net
