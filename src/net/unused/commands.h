#pragma once

#include "engine/maths/vector.h"
#include "net/sessions/protocol.h"

#include <functional>

// The binary commands inside a GameDataSend, below their names on the wire. The client sends none of them.
namespace net {

/// A command whose type is known only when the program runs.
class Command
{
public:
    explicit Command(int type) : m_type(type) {}
    virtual ~Command() = default;

    int getCommandType() const { return m_type; }
    /// The fields, without the type.
    virtual void marshal(OctetsStream& /*os*/) const {}
    virtual void unmarshal(OctetsStream& /*os*/) {}

    /// Whether `Process` does all that a received one needs.
    virtual bool IsSelfProcessing() const { return false; }
    virtual void Process() {}
    virtual void Log() const {}

    std::weak_ptr<Protocol> protocol;   // the record that carries it
    int ReceivedSize = 0;               // bytes, the type included

private:
    int m_type;
};

/// player_move and player_skill_move differ in their type and in what the speed is written as.
template <int Type, class Speed>
struct MoveCommand
{
    static constexpr int COMMAND_TYPE = Type;
    static constexpr std::uint16_t HasFaceDirection = 0x0800;   // in `flags`; without it face_dir isn't written

    engine::Vector3 pos;
    double timestamp = 0;
    std::uint16_t flags = 0;
    float move_dir = 0;
    std::uint16_t use_time = 0;
    Speed speed = 0;
    std::uint8_t move_stamp = 0;
    float face_dir = 0;
};
using player_move = MoveCommand<1, float>;
using player_skill_move = MoveCommand<116, std::uint16_t>;

template <int Type, class Speed>
void marshal(OctetsStream& os, const MoveCommand<Type, Speed>& move)
{
    for (float coordinate : {move.pos.x, move.pos.y, move.pos.z})
        os.marshal(coordinate);
    os.marshal(move.timestamp);
    os.marshal(move.flags);
    os.marshal(move.move_dir);
    os.marshal(move.use_time);
    os.marshal(move.speed);
    os.marshal(move.move_stamp);
    if (move.flags & move.HasFaceDirection)
        os.marshal(move.face_dir);
}

/// What the task system has for the server.
struct cmd_task_notify
{
    static constexpr int COMMAND_TYPE = 22;
    std::string placeholder;
    static constexpr std::tuple fields{&cmd_task_notify::placeholder};
};

/// One of the structs above as a Command: `CommandOf(player_move{.pos = here})`.
template <class C>
struct CommandOf final : Command
{
    explicit CommandOf(C value) : Command(C::COMMAND_TYPE), fields(std::move(value)) {}

    void marshal(OctetsStream& os) const override { net::marshal(os, fields); }

    C fields;
};

struct CommandList
{
    /// Null for every type: the client defines no command that servers send.
    static std::unique_ptr<Command> CreateS2CCommand(int /*type*/) { return nullptr; }
};

/// The type in 2 bytes, then the fields.
std::string EncodeCommand(const Command& command);
/// The command that `create` makes for the type, filled. Null, and logged, for an unknown type and for content that the
/// command can't read; bytes left over are a warning only.
std::unique_ptr<Command>
DecodeCommand(std::string_view content,
              const std::function<std::unique_ptr<Command>(int)>& create = CommandList::CreateS2CCommand);

/// Sends the command as a GameDataSend; false without a session.
bool SendCommand(Session* session, const Command& command);

}   // namespace net
