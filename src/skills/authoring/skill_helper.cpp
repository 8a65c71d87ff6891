/*
 * Loads, saves and deletes skill-act files, makes records and acts from their kinds, and copies
 * described objects for scripts. Loading goes from a name to a path, to text, to
 * SkillActEntityData::Parse, which comes back here for each record. Making an act looks its kind
 * up in the table of kinds and answers null for one that isn't there. DeepCopy doesn't need to
 * know the classes it copies: it walks the fields that their class records list.
 */
#include "skills/authoring/skill_helper.h"

#include "engine/assets/json.h"
#include "engine/core/log.h"
#include "engine/files/app_folders.h"
#include "engine/files/file.h"
#include "engine/files/text_pieces.h"
#include "skills/authoring/acts/act_kinds.h"

namespace skills {

namespace {

/// `above`: the objects that are being copied around this one. A reference back to one of them is left out.
Value CopyThroughRecord(const ObjectRef& source, std::vector<const void*> above)
{
    const ClassInfo& type = *source.Class();
    const std::shared_ptr<void> copy = type.NewShared();
    // `above` is passed by value and holds only the chain of enclosing objects. If A holds B and B
    // refers back to A, that reference comes out empty; but an object that two fields of A share
    // is no loop and is copied twice.
    if (!copy || std::ranges::count(above, source.Identity()) > 0)
        return {};
    above.push_back(source.Identity());
    type.ForEachField([&](const ClassInfo& owner, const Field& field) {
        // Caught field by field, so one that can't be read or written doesn't cost the others.
        try {
            const Value value = GetField(owner, field, source.Get());
            const auto* inner = std::get_if<ObjectRef>(&value.data);
            // Only objects under shared ownership are copied in depth. Any other reference is
            // passed on as it is, so the copy and its source refer to the same object.
            const bool isShared = inner && *inner && inner->Class()->Held() == Ownership::Shared;
            SetField(owner, field, copy.get(), isShared ? CopyThroughRecord(*inner, above) : value);
        } catch (const std::exception&) {
            // The field keeps its default.
        }
    });
    return ObjectRef::Shared(type, copy);
}

}   // namespace

void SkillHelper::Describe(ClassRecord<SkillHelper>& c)
{
    c.StaticProperty("ActFilePath", &SkillHelper::ActFilePath);
    c.Static("GetDefaultPath", &SkillHelper::GetDefaultPath);
    c.Static("LoadFileFormDefaultPath", &SkillHelper::LoadFileFormDefaultPath);
    c.Static("LoadFile", &SkillHelper::LoadFile);
    c.Static("LoadFileText", &SkillHelper::LoadFileText);
    c.Static("CreateFileToDefaultPath", &SkillHelper::CreateFileToDefaultPath);
    c.Static("CreateFile", &SkillHelper::CreateFile);
    c.Static("DeleteFile", &SkillHelper::DeleteFile);
    c.Static("CreateSkillActDataFromJson", &SkillHelper::CreateSkillActDataFromJson);
    c.Static("CreateSkillActComponent", &SkillHelper::CreateSkillActComponent);
    c.Static("CreateNewSkillActComponent", &SkillHelper::CreateNewSkillActComponent);
    c.Static("GetLowEfeectName", &SkillHelper::GetLowEfeectName);
    c.Static("DeepCopy", &SkillHelper::DeepCopy);
}

const std::string& SkillHelper::ActFilePath()
{
    // Built at the first call and kept: a data folder that changes later has no effect here.
    static const std::string path = AppFolders::Instance().data + "/SkillConfig";
    return path;
}

std::string SkillHelper::GetDefaultPath(const std::string& name)
{
    return ActFilePath() + "/" + name + ".txt";
}

std::shared_ptr<SkillActEntityData> SkillHelper::LoadFile(const std::string& path)
{
    // Looking first keeps a missing file from being logged as an error. Missing and empty files
    // both give null, so callers must check.
    const std::string text = File::Exists(path) ? LoadFileText(path) : "";
    try {
        return text.empty() ? nullptr : SkillActEntityData::Parse(text);
    } catch (const std::invalid_argument& error) {
        // Puts the path before Parse's message, which knows only the line.
        throw std::invalid_argument(path + ": " + error.what());
    }
}

std::shared_ptr<SkillActEntityData> SkillHelper::LoadFileFormDefaultPath(const std::string& name)
{
    return LoadFile(GetDefaultPath(name));
}

std::string SkillHelper::LoadFileText(const std::string& path)
{
    if (!File::Exists(path)) {
        // Unlike LoadFile, a direct call reports the missing file; the empty result alone looks
        // the same as that of an empty file.
        Log::Error("no file " + path);
        return {};
    }
    // A byte order mark would otherwise stand before the life time in the first line.
    return std::string(WithoutByteOrderMark(File::ReadAll(path)));
}

void SkillHelper::CreateFile(const std::string& path, std::string_view text)
{
    File::Write(path, text);
}

void SkillHelper::CreateFileToDefaultPath(const std::string& name, std::string_view text)
{
    // The folder may not be there before the first save. CreateFile itself makes no folder, so its
    // callers must see to that.
    Folder::Create(ActFilePath());
    CreateFile(GetDefaultPath(name), text);
}

void SkillHelper::DeleteFile(const std::string& path)
{
    // Deleting a file that isn't there does nothing.
    if (File::Exists(path))
        File::Delete(path);
}

SkillActRecord SkillHelper::CreateSkillActDataFromJson(SkillActType type, std::string_view json)
{
    const ActKind* kind = FindActKind(type);
    // Parse takes this null as a record to skip, so a file with unknown kinds still loads.
    if (!kind)
        return nullptr;
    SkillActRecord record = kind->newRecord();
    RecordFromJson(kind->recordClass, record.get(), json);
    return record;
}

std::shared_ptr<SkillActComponent> SkillHelper::CreateSkillActComponent(const SkillActRecord& record,
                                                                        const Actor& actor)
{
    const ActKind* kind = record ? FindActKind(record->ActType) : nullptr;
    // The act gets the record itself, not a copy, so several timelines made from the same data
    // share their records.
    return kind ? kind->newAct(record, actor) : nullptr;
}

std::shared_ptr<SkillActComponent> SkillHelper::CreateNewSkillActComponent(SkillActType type, const Actor& actor)
{
    const ActKind* kind = FindActKind(type);
    // For an act that no file describes yet: it starts from a fresh record of its kind.
    return kind ? kind->newAct(kind->newRecord(), actor) : nullptr;
}

Value SkillHelper::DeepCopy(const Value& value)
{
    const auto* object = std::get_if<ObjectRef>(&value.data);
    // Values that aren't object references are handed back as they are.
    if (!object)
        return value;
    // A null reference becomes an empty value. The copy starts with no enclosing objects.
    return *object ? CopyThroughRecord(*object, {}) : Value();
}

}   // namespace skills
