#pragma once

namespace native {

/// The game's top folders, each packed into "package/<folder>.png", in the order in which they are opened.
inline constexpr const char* GamePackages[] = {"3rd",    "arts",    "automove", "buildings", "configs", "data",
                                               "lua",    "maps",    "models",   "scenes",    "scripts", "shaders",
                                               "skybox", "terrain", "textures", "sound",     "surfaces"};

}   // namespace native
