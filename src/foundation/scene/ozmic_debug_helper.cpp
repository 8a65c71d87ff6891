/*
 * Turns scene objects into debug text by recursion: a path climbs to the topmost parent and adds
 * names on the way back, a tree goes down and appends to one shared string.
 */
#include "foundation/scene/ozmic_debug_helper.h"

namespace foundation {

namespace {

void AppendObjectTree(std::string& text, const GameObject* obj, int maxDepth, int curDepth)
{
    text.append(2 * static_cast<std::size_t>(curDepth), ' ');
    if (!obj) {
        text += "(null)\n";
        return;
    }
    text += obj->Name() + " (" + ToText(obj->Position()) + ")\n";
    // The depth starts at 0 and only grows, so a negative `maxDepth` is never met and the whole
    // tree is written.
    if (curDepth == maxDepth)
        return;
    for (const Transform* child : obj->Transform().Children())
        AppendObjectTree(text, &child->Object(), maxDepth, curDepth + 1);
}

}   // namespace

std::string OzmicDebugHelper::FormatGameObjectPath(const GameObject& obj)
{
    return obj.Parent() ? FormatGameObjectPath(*obj.Parent()) + "." + obj.Name() : obj.Name();
}

std::string OzmicDebugHelper::FormatObjectTree(const GameObject* obj, int maxDepth)
{
    std::string text;
    AppendObjectTree(text, obj, maxDepth, 0);
    return text;
}

}   // namespace foundation
