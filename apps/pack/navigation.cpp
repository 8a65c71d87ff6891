/*
 * Bakes a mesh source in JSON into a navigation map and a file of floor heights. BakeNavigation
 * reads the source into one GroundMesh, from which both are made, and writes nothing until the map
 * has been loaded once as a trial. Every error is passed on with the source's path in front.
 */
#include "command.h"
#include "engine/assets/json.h"
#include "engine/files/file.h"
#include "engine/maths/numbers.h"
#include "native/navigation/bake.h"
#include "native/navigation/navigation_map.h"
#include "sources.h"

namespace {

using engine::Value;

std::vector<double> ReadNumbers(const Value* list, const std::string& what)
{
    std::vector<double> numbers;
    for (const Value& element : As<Value::List>(list, what)) {
        // One element of another kind, such as a string, fails the whole list.
        const double* number = std::get_if<double>(&element.data);
        if (!number)
            throw std::runtime_error(what + ": numbers were expected");
        numbers.push_back(*number);
    }
    return numbers;
}

native::GroundMesh ReadGroundMesh(const Value& source)
{
    native::GroundMesh mesh;
    for (const Value& vertex : As<Value::List>(source.Find("vertices"), "vertices")) {
        const std::vector<double> v = ReadNumbers(&vertex, "a vertex");
        if (v.size() != 3)
            throw std::runtime_error("a vertex: 3 numbers were expected");
        mesh.vertices.push_back({float(v[0]), float(v[1]), float(v[2])});
    }
    for (const Value& subMesh : As<Value::List>(source.Find("subMeshes"), "subMeshes")) {
        const Value* lines = subMesh.Find("lines");
        // Only a "lines" that is the boolean true leaves a submesh out; when it is missing, false
        // or of another kind, the indices are taken.
        if (const bool* isLines = lines ? std::get_if<bool>(&lines->data) : nullptr; isLines && *isLines)
            continue;
        // The submeshes share one vertex list, so their indices are joined without an offset.
        for (double index : ReadNumbers(subMesh.Find("indices"), "indices"))
            mesh.indices.push_back(engine::Narrow<int>(index));
    }
    return mesh;
}

void BakeNavigation(Command::Arguments arguments)
{
    const std::string &source = arguments[0], &out = arguments[1];
    try {
        const native::GroundMesh mesh = ReadGroundMesh(engine::ParseJson(engine::File::ReadAll(source)));
        const native::MapFile map = native::BakeMap(mesh);
        const native::NavigationMap trial(map);   // what the client would refuse stops the build
        // Made absolute first, because a bare name such as "town" has an empty parent path. OUT is
        // a prefix: "maps/town" gives maps/town.nav and maps/town.floor.bytes.
        engine::Folder::Create(std::filesystem::absolute(out).parent_path());
        engine::File::Write(out + ".nav", map.Bytes());
        engine::File::Write(out + ".floor.bytes", native::BakeFloors(mesh));
    } catch (const std::exception& error) {
        throw std::runtime_error(source + ": " + error.what());
    }
}

const Command
    navigation("navigation", "MESH OUT",
               "bakes a mesh source, all that can be walked on or stands in the way, into the navigation map\n"
               "OUT.nav and the floor heights OUT.floor.bytes.",
               BakeNavigation);

}   // namespace
