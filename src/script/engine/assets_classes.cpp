/*
 * Gives scripts the loading and searching of scenes, the loading of resources by path, and members
 * of Template that act on its top object. Those reach the object through ObjectOf or Root, so a
 * script can look into a template without first placing a copy in the scene.
 */
#include "engine/assets/resources.h"
#include "engine/core/scene/scene.h"
#include "script/engine/engine_classes.h"
#include "script/engine/search_members.h"

namespace script {

namespace {

void DescribeScene(ClassRecord<Scene>& c)
{
    c.Static("Load", LoadScene);
    c.Static("Find", &Scene::Find).Static("FindWithTag", &Scene::FindWithTag);
}

void DescribeResources(ClassRecord<Resources>& c)
{
    // The lambda has one parameter, so a script gives the path and nothing else.
    c.Static("Load", [](std::string_view path) { return Resources::Load(path); });
}

/// Scripts ask a template what they would ask its top object.
void DescribeTemplate(ClassRecord<Template>& c)
{
    DescribeSearches(c);
    c.Method("FindChild", [](Template& stored, std::string_view path) -> OrNothing<GameObject*> {
        return FindChild(ObjectOf(stored), path);
    });
    c.Property("gameObject", [](Template& stored) { return stored.Root(); });
    c.Property("transform", [](Template& stored) { return &ObjectOf(stored).Transform(); });
}

}   // namespace

void DescribeAssetClasses(ScriptRegistry& r)
{
    r.Class<Scene>(DescribeScene).Class<Resources>(DescribeResources);
    r.Extend<Template>(DescribeTemplate);
}

}   // namespace script
