#pragma once

#include "engine/core/classes/value.h"

#include <string>
#include <vector>

// The sample's adventurer, 1.8 high, who stands on the origin and faces +z; as sources of docs/assets.md.
namespace figure {

using namespace engine;

/// At rest no bone is turned: arms and legs hang straight down.
struct Bone
{
    std::string name;
    std::string parent;   // empty at the top
    Vector3 position;     // in the model
};

/// Parents come before their children.
const std::vector<Bone>& Skeleton();
/// Throws for an unknown name.
int BoneIndex(const std::string& name);
Vector3 LocalPosition(const Bone& bone);

inline Value ToValue(const Vector3& v)
{
    return Value::List{v.x, v.y, v.z};
}

/// Its texture is a palette of three pixels in a row: the colour of the coat, that of the hair, and white.
Value BodyMesh();

/// A person of a tenth as many vertices, on the same skeleton. Colours are red, green, blue.
Value SpectatorMesh(const Vector3& coat, const Vector3& hair);
/// A flag on a pole, in the space of the bone that carries it.
Value FlagMesh(const Vector3& cloth);

/// Of one stride of the horse, and of its rider.
inline constexpr float trotSeconds = 0.7f;

struct Action
{
    std::string name;
    bool loops = false;
    Value clip;
};
std::vector<Action> Actions();

/// Writes a source below the folder, and returns a reference to its asset.
Value WriteSource(const std::string& folder, const std::string& path, const Value& source);
/// The straw dummy, the hawk and the horse, in models/puppets.
void WritePuppets(const std::string& folder);

/// Of the adventurer below `figures`, the skill sandbox's actors: built-in resources, with its bind points and names of
/// actions. Replaces `folder`.
void WritePreviews(const std::string& figures, const std::string& folder);

}   // namespace figure
