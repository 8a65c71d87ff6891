/*
 * Reads a JSON description of a sound bank and writes it as one binary file. PackBank has
 * BankSource turn the JSON into a SoundBank, where events hold play and stop actions and a play
 * action refers to its clip by number. Fields wraps each JSON object on the way and rejects
 * unknown names, so a misspelled field is an error and not a silent default. Errors get the path
 * of the source in front.
 */
#include "command.h"
#include "engine/assets/json.h"
#include "engine/audio/events/sound_bank.h"
#include "engine/files/file.h"
#include "engine/files/text.h"
#include "sources.h"

#include <algorithm>
#include <map>
#include <set>

namespace {

using engine::SoundBank;
using engine::Value;

/// A JSON object whose fields are all known.
class Fields
{
public:
    // Only a reference to the object is kept, so it has to outlive this wrapper. `what` names the
    // object in messages, as in: an event has no "plya".
    Fields(const Value& object, const std::string& what, std::initializer_list<std::string_view> known)
        : m_object(object)
    {
        for (const Value::Entry& field : As<Value::Record>(&object, what)) {
            if (std::ranges::find(known, field.name) == known.end())
                throw std::runtime_error(what + " has no \"" + field.name + "\"");
        }
    }

    const std::string& Text(const char* name) const { return As<std::string>(m_object.Find(name), name); }
    /// Empty when it is left out.
    Value::List List(const char* name) const
    {
        return m_object.Find(name) ? As<Value::List>(m_object.Find(name), name) : Value::List();
    }
    /// These leave the default when the field is left out.
    void Read(const char* name, float& number) const { Read<double>(name, number, "a number"); }
    void Read(const char* name, bool& flag) const { Read<bool>(name, flag, "true or false"); }

private:
    // `Stored` is the type the JSON value holds and `T` that of the setting, so a JSON double ends
    // up in a float. A value of another type throws: "gain": "loud" gives gain: a number was
    // expected.
    template <class Stored, class T>
    void Read(const char* name, T& result, const char* expected) const
    {
        const Value* field = m_object.Find(name);
        if (field && !std::holds_alternative<Stored>(field->data))
            throw std::runtime_error(std::string(name) + ": " + expected + " was expected");
        if (field)
            result = static_cast<T>(std::get<Stored>(field->data));
    }

    const Value& m_object;
};

class BankSource
{
public:
    explicit BankSource(const std::filesystem::path& file) : m_folder(file.parent_path())
    {
        const Value source = engine::ParseJson(engine::File::ReadAll(file));
        // Holds the names in lower case, so "Hit" and "hit" count as the same event and the second
        // one throws.
        std::set<std::string> names;
        for (const Value& event : Fields(source, "a bank", {"events"}).List("events")) {
            bank.events.push_back(ReadEvent(event));
            if (!names.insert(engine::LowerCase(bank.events.back().name)).second)
                throw std::runtime_error("there are two events " + bank.events.back().name);
        }
    }

    SoundBank bank;

private:
    SoundBank::Event ReadEvent(const Value& source)
    {
        const Fields fields(source, "an event", {"name", "play", "stop"});
        SoundBank::Event event{.name = fields.Text("name")};
        for (const Value& play : fields.List("play"))
            event.play.push_back(ReadPlay(play));
        for (const Value& stop : fields.List("stop"))
            event.stop.push_back(ReadStop(stop));
        return event;
    }

    SoundBank::Play ReadPlay(const Value& source)
    {
        const Fields fields(source, "a play action",
                            {"clip", "loop", "gain", "spatial", "minDistance", "maxDistance", "parameters"});
        SoundBank::Play play{.clip = ClipNumber(fields.Text("clip"))};
        fields.Read("loop", play.loop);
        fields.Read("gain", play.gain);
        fields.Read("spatial", play.spatial);
        fields.Read("minDistance", play.minDistance);
        fields.Read("maxDistance", play.maxDistance);
        for (const Value& parameter : fields.List("parameters"))
            play.parameters.push_back(ReadParameter(parameter));
        return play;
    }

    static SoundBank::Stop ReadStop(const Value& source)
    {
        const Fields fields(source, "a stop action", {"event", "fade", "everywhere"});
        SoundBank::Stop stop{.event = fields.Text("event")};
        fields.Read("fade", stop.fade);
        fields.Read("everywhere", stop.everywhere);
        return stop;
    }

    static SoundBank::Parameter ReadParameter(const Value& source)
    {
        const Fields fields(source, "a parameter", {"name", "gain"});
        SoundBank::Parameter parameter{.name = fields.Text("name")};
        for (const Value& point : fields.List("gain")) {
            const auto& pair = As<Value::List>(&point, "a point");
            const auto isNumber = [](const Value& v) { return std::holds_alternative<double>(v.data); };
            // A point such as [0.5, 1] has exactly two numbers. The check comes before the
            // std::get calls below, so that [0.5] or [0.5, "1"] gets a message that names the
            // parameter.
            if (pair.size() != 2 || !std::ranges::all_of(pair, isNumber))
                throw std::runtime_error(parameter.name + ": points [value, gain] were expected");
            parameter.gain.push_back({float(std::get<double>(pair[0].data)), float(std::get<double>(pair[1].data))});
        }
        return parameter;
    }

    /// Each clip is stored once.
    std::uint32_t ClipNumber(const std::string& name)
    {
        // The number of a new clip is the place it is about to take in bank.clips. For a known
        // name emplace changes nothing and returns the old entry, so a.wav, b.wav, a.wav give 0,
        // 1, 0.
        const auto [entry, isNew] = m_clips.emplace(name, bank.clips.size());
        // When reading fails, the new entry in m_clips has no clip behind it, but the exception
        // also ends the constructor of BankSource, so the entry is never used.
        try {
            if (isNew)
                bank.clips.push_back(std::make_shared<engine::SoundData>(engine::File::ReadAll(m_folder / name)));
        } catch (const std::exception& error) {
            throw std::runtime_error(name + ": " + error.what());
        }
        return entry->second;
    }

    // Clip names are relative to the folder of the JSON file.
    std::filesystem::path m_folder;
    // Keyed by the name as written in the JSON, so two spellings of one path count as two clips.
    std::map<std::string, std::uint32_t> m_clips;
};

void PackBank(Command::Arguments arguments)
{
    const std::string &source = arguments[0], &out = arguments[1];
    try {
        const std::string bytes = BankSource(source).bank.Bytes();
        SoundBank::Parse(bytes);   // what the client would refuse stops the build
        // A bare file name such as out.bnk has an empty parent path; absolute() gives it the
        // current folder.
        engine::Folder::Create(std::filesystem::absolute(out).parent_path());
        engine::File::Write(out, bytes);
    } catch (const std::exception& error) {
        throw std::runtime_error(source + ": " + error.what());
    }
}

const Command bankCommand("bank", "SOURCE.json OUT.bnk", "writes a sound bank: its events, with their clips inside.",
                          PackBank);

}   // namespace
