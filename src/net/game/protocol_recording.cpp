// Scripts can record the frames that they get, and play the recording in place of a server. Its numbers lie lowest byte
// first:
//
//     a header of 28 bytes
//     records, each behind the number of its kind, which takes 4:
//         0       the end
//         1       a frame: protocol type, number of bytes, bytes; when it came (seconds, a float)
//         2       the begin of a picture: its time
//         3       3 floats
//         others  6 floats
//
// Scripts write and read everything but a frame's first three fields, which are written and read here.

#include "engine/core/log.h"
#include "engine/files/file.h"
#include "net/bytes/binary_stream.h"
#include "net/game/ec_game_session.h"
#include "net/game/script_functions.h"
#include "script/entry_point_settings.h"

namespace net {

namespace {

// At most one of them is there. The end of the other mode closes it, and leaves it in place: using it then throws.
std::shared_ptr<BinaryWriter> proto_bw;
std::shared_ptr<BinaryReader> proto_br;

std::string RecordingPath()
{
    return script::EntryPointSettings::AssetsPath + "/protocol.dat";
}

/// Closes the file, whichever of the two has it, and forgets the given ones.
template <auto&... Forgotten>
void CloseRecording()
{
    const std::shared_ptr<BinaryWriter> writer = proto_bw;
    if (proto_br)
        proto_br->Close();
    ((Forgotten = nullptr), ...);
    if (writer)
        writer->Close();
}

std::shared_ptr<BinaryWriter> RecordProtocolBegin()
{
    CloseRecording<proto_bw, proto_br>();
    return proto_bw = std::make_shared<BinaryWriter>(RecordingPath());
}

void RecordProtocol(Arguments& in, Results&)
{
    if (!proto_bw)
        return Log::Error("proto_bw == null");
    const auto& frame = Required<CommonData>(in, 1);
    proto_bw->Write<std::int32_t>(frame.type);
    proto_bw->Write<std::int32_t>(frame.m_os->size());
    proto_bw->WriteBytes(frame.m_os->View());
    proto_bw->Flush();
}

void RecordProtocolFlush()
{
    if (proto_bw)
        proto_bw->Flush();
}

std::shared_ptr<BinaryReader> ReplayProtocolBegin()
{
    CloseRecording<proto_bw, proto_br>();
    return proto_br = std::make_shared<BinaryReader>(BinaryReader::OpenFile(RecordingPath()));
}

CommonData ReadFrame(BinaryReader& reader)
{
    const int type = reader.Read<std::int32_t>();
    return CommonData(type, std::make_shared<OctetsStream>(reader.ReadCounted<std::uint32_t>()));
}

/// A frame and its protocol type.
void ReadProtocol(Arguments&, Results& out)
{
    if (!proto_br)
        return Log::Error("proto_br == null");
    const auto frame = std::make_shared<CommonData>(ReadFrame(*proto_br));
    out.Push(frame);
    out.Number(frame->type);
}

/// What the report says of a frame.
std::string FrameText(const CommonData& frame)
{
    constexpr int dataStream = 502;
    if (frame.type == dataStream)
        return "    ds = " + std::to_string(frame.m_os->unmarshal<std::uint16_t>());
    if (frame.type == PROTOCOL_GAMEDATASEND)
        return "    cmd = " + std::to_string(ByteArrayHelper::Read<std::uint16_t>(frame.m_os->unmarshal_bytes(), 0));
    return "    pro = " + std::to_string(frame.type);
}

/// Writes what the recording holds into "protolog.txt", a line for each frame and each picture.
void ReportProtocolRecord()
{
    BinaryReader reader = BinaryReader::OpenFile(RecordingPath());
    auto skip = [&](int values) {
        while (values-- > 0)
            reader.Read<std::int32_t>();
    };
    std::string report;
    auto endLine = [&] {
        report += " time = " + std::to_string(Narrow<std::int32_t>(reader.Read<float>() * 1000)) + "\r\n";
    };

    skip(7);
    int pictures = 0;
    while (const int kind = reader.Read<std::int32_t>()) {
        if (kind == 1) {
            report += FrameText(ReadFrame(reader));
            endLine();
        } else if (kind == 2) {
            report += "frame " + std::to_string(pictures++);
            endLine();
        } else {
            skip(kind == 3 ? 3 : 6);
        }
    }
    if (reader.Position() != reader.Length())
        Log::Error("wrong proto file");
    File::Write(script::EntryPointSettings::AssetsPath + "/protolog.txt", report);
}

}   // namespace

void DescribeProtocolRecording(script::ScriptRegistry& r)
{
    // Scripts only pass it on.
    r.Class<CommonData>(
        [](ClassRecord<CommonData>& c) { c.Weight([](const CommonData& frame) { return frame.m_os->capacity(); }); });
    r.Table("GameUtil")
        .Function("RecordProtocolBegin", RecordProtocolBegin)
        .Function("RecordProtocol", RecordProtocol)
        .Function("RecordProtocolFlush", RecordProtocolFlush)
        .Function("RecordProtocolEnd", CloseRecording<proto_bw>)
        .Function("ReplayProtocolBegin", ReplayProtocolBegin)
        .Function("OnReplayProtocolStart", [] { ECGameSession::Instance().Close(); })
        .Function("ReadProtocol", ReadProtocol)
        .Function("GetProtoStream", [](CommonData& frame) { return frame.m_os; })
        .Function("ReplayProtocolEnd", CloseRecording<proto_br>)
        .Function("ReportProtocolRecord", ReportProtocolRecord);
}

}   // namespace net
