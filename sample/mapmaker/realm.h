#pragma once

#include <string>

namespace mapmaker {

/// Makes the ground of a territory map out of a text with a letter for each hexagon, the northern row first: "~" is a
/// lake, "^" a ridge, and all else hills. For "realm.txt" it writes OUT/content/maps/realm/: map.prefab.json with the
/// terrain and its spawner, and the text itself as cells.bytes.
void MakeRealm(const std::string& source, const std::string& out);

}   // namespace mapmaker
