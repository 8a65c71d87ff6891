/*
 * Packs a command into bytes behind a 16-bit type number and reads it back, leaving it to the
 * caller's `create` to make an empty command for a type. SendCommand wraps the bytes in a
 * GameDataSend record for the session.
 */
#include "net/unused/commands.h"

#include "net/sessions/session.h"
#include "net/unused/legacy_records.h"

namespace net {

std::string EncodeCommand(const Command& command)
{
    OctetsStream os;
    os.marshal(static_cast<std::uint16_t>(command.getCommandType()));
    command.marshal(os);
    return std::string(os.View());
}

std::unique_ptr<Command> DecodeCommand(std::string_view content,
                                       const std::function<std::unique_ptr<Command>(int)>& create)
{
    OctetsStream os(content);
    // Declared outside the try block for the log; it is still 0 there if the content ends within
    // the type.
    int type = 0;
    try {
        type = os.unmarshal<std::int16_t>();
        std::unique_ptr<Command> command = create(type);
        if (!command) {
            Log::Message("Command instance not found, type: " + std::to_string(type));
            return nullptr;
        }
        command->ReceivedSize = os.size();
        command->unmarshal(os);
        // Leftover bytes are only logged, and the command is returned all the same.
        if (!os.eos())
            Log::Warning("Command decode BufferLength don't match, type: " + std::to_string(type));
        return command;
    } catch (const std::exception&) {
        Log::Warning("Command decode error, type: " + std::to_string(type));
        return nullptr;
    }
}

bool SendCommand(Session* session, const Command& command)
{
    // True means that the bytes were queued, not that they have left; a null session gives false.
    return session && session->Send(ProtocolOf(GameDataSend{.data = EncodeCommand(command)}));
}

}   // namespace net
