/*
 * Makes a hero and a monster for the sandbox out of the finished adventurer. It copies the
 * adventurer's folder, reads the template back and edits that one tree in place through references
 * into it. Names of actions and bind points are changed once; the root's name and material are
 * then replaced before each of the two files is written.
 */
#include "engine/assets/json.h"
#include "engine/files/file.h"
#include "figure.h"

#include <algorithm>

namespace figure {

namespace {

// The member must exist: the result of the search is used without a check.
Value& MemberOf(Value& record, std::string_view name)
{
    return std::ranges::find(std::get<Value::Record>(record.data), name, &Value::Entry::name)->value;
}

Value::List& ListOf(Value& record, std::string_view name)
{
    return std::get<Value::List>(MemberOf(record, name).data);
}

/// The first list of that name in one of the records.
Value::List& ListAmong(Value::List& records, std::string_view name)
{
    return ListOf(*std::ranges::find_if(records, [&](const Value& record) { return record.Find(name); }), name);
}

}   // namespace

void WritePreviews(const std::string& figures, const std::string& folder)
{
    const std::string models = "models/adventurer/";
    Folder::Delete(folder);
    Folder::Copy(figures + "/" + models, folder + "/" + models);
    Folder::Create(folder + "/skill_assets");

    Value prefab = ParseJson(File::ReadAll(folder + "/" + models + "adventurer.prefab.json"));
    Value& root = ListOf(prefab, "objects").front();
    for (Value& entry : ListAmong(ListOf(root, "components"), "animations")) {
        std::string& action = std::get<std::string>(MemberOf(entry, "Action").data);
        // Other names stay as they are, and `clipName` is left alone.
        action = action == "idle" ? "@idle" : action == "run" ? "@run01" : action;
    }
    Value::List& children = ListOf(root, "children");
    for (const char* bindPoint : {"pa_position", "pa_follow"})
        children.push_back(Value::Record{{"name", bindPoint}});

    // Taken only after the bind points are added, because growing `children` may move its elements
    // and leave references into them dangling.
    Value::List& materials = ListAmong(ListAmong(children, "components"), "sharedMaterials");
    for (const auto& [name, look] : {std::pair<std::string, std::string>{"hero", "red"}, {"monster", "violet"}}) {
        MemberOf(root, "name") = name;
        materials[0] = Value::Record{{"asset", models + look + ".mat.json"}};
        File::Write(folder + "/skill_assets/" + name + ".json", WriteJson(prefab));
    }
}

}   // namespace figure
