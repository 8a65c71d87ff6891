/*
 * Turns the text of a skill-act file into a timeline's data and back. Parse takes the life time
 * from the first line, then reads lines in pairs, a kind and its JSON, and leaves the making of
 * each record to SkillHelper. It adds up the pauses on the way to work out the playing speed.
 * ToString writes the same layout from the life time and the records; the speed is not stored.
 */
#include "skills/authoring/skill_act_data.h"

#include "engine/assets/json.h"
#include "engine/files/text_pieces.h"
#include "skills/authoring/acts/act_kinds.h"
#include "skills/authoring/acts/act_records.h"
#include "skills/authoring/skill_helper.h"

#include <charconv>

namespace skills {

namespace {

// `index` counts from 0, the message from 1.
[[noreturn]] void RefuseLine(std::size_t index, const std::string& why)
{
    throw std::invalid_argument("skill-act file, line " + std::to_string(index + 1) + ": " + why);
}

/// The record whose kind stands in the line `index`; null for an unknown kind.
SkillActRecord ReadRecord(const std::vector<std::string_view>& lines, std::size_t index)
{
    const std::optional<int> kind = ParseInt(lines[index]);
    if (!kind)
        RefuseLine(index, "the number of an act's kind expected, found \"" + std::string(lines[index]) + '"');
    if (index + 1 == lines.size())
        RefuseLine(index + 1, "an act's record expected, found the end");
    try {
        return SkillHelper::CreateSkillActDataFromJson(static_cast<SkillActType>(*kind), lines[index + 1]);
    } catch (const std::invalid_argument& error) {
        // Adds the line number to the parser's message. Exceptions of other types pass through
        // unchanged.
        RefuseLine(index + 1, error.what());
    }
}

}   // namespace

void SkillActDataBase::Describe(ClassRecord<SkillActDataBase>& c)
{
    c.Field("TriggerTime", &SkillActDataBase::TriggerTime);
    c.Property("ActType", [](SkillActDataBase& self) { return self.ActType; });
    c.Method("GetFx", &SkillActDataBase::GetFx);
    c.Method("GetAudio", &SkillActDataBase::GetAudio);
}

void SkillActEntityData::Describe(ClassRecord<SkillActEntityData>& c)
{
    c.Constructor<>();
    c.Field("LifeTime", &SkillActEntityData::LifeTime);
    c.Field("Acceleration", &SkillActEntityData::Acceleration);
    c.Property(
        "SkillActDatas", [](SkillActEntityData& self) { return self.SkillActDatas; },
        [](SkillActEntityData& self, std::vector<SkillActRecord> records) {
            // ToString uses each record without a check, so nulls must not get into the list.
            std::erase(records, nullptr);
            self.SkillActDatas = std::move(records);
        });
    c.Static("Parse", &SkillActEntityData::Parse).FixedTable();
    c.Method("ToString", &SkillActEntityData::ToString);
}

std::shared_ptr<SkillActEntityData> SkillActEntityData::Parse(std::string_view text)
{
    const std::vector<std::string_view> lines = SplitText(text, '\n');
    auto data = std::make_shared<SkillActEntityData>();
    const float lifeTime = ParseFloat(lines.front()).value_or(0);
    // A missing, unreadable or infinite life time becomes 0, which means endless.
    data->LifeTime = IsFinite(lifeTime) ? lifeTime : 0;

    float pauseTotal = 0;
    // Steps over both lines of an act, so a record of an unknown kind is skipped without upsetting
    // the pairs after it.
    for (std::size_t index = 1; index < lines.size(); index += 2) {
        SkillActRecord record = ReadRecord(lines, index);
        if (const auto* pause = dynamic_cast<SkillActPauseData*>(record.get()))
            pauseTotal += pause->LifeTime;
        if (record)
            data->SkillActDatas.push_back(std::move(record));
    }
    // For a life time of 1.5 and one pause of 0.1 this is 1.5 / 1.4, about 1.07.
    data->Acceleration = PauseCompensation(data->LifeTime, pauseTotal);
    return data;
}

std::string SkillActEntityData::ToString() const
{
    char digits[32];
    // Gives the shortest digits that read back as the same float. No terminating zero is written,
    // so the string is built from the end pointer.
    std::string text(digits, std::to_chars(digits, std::end(digits), LifeTime).ptr);
    for (const SkillActRecord& record : SkillActDatas) {
        text += '\n' + ToText(static_cast<int>(record->ActType)) + '\n';
        // Needs a record of a known kind, as the result of FindActKind is used unchecked.
        text += RecordToJson(FindActKind(record->ActType)->recordClass, record.get());
    }
    return text;
}

float PauseCompensation(float lifeTime, float pauseTotal)
{
    const float playing = lifeTime - pauseTotal;
    // Life time 3 with pauses of 1 gives 3 / 2 = 1.5. An endless timeline, pauses that fill the
    // life time, and values that are not finite all give 1.
    return playing > 0 && IsFinite(playing) ? lifeTime / playing : 1;
}

}   // namespace skills
