#pragma once

// The writable asset folder as a whole. It may be anybody's folder: only the client's own is ever emptied.
namespace startup {

/// Creates the folder, and marks it as the client's when it holds nothing, or all of the game's packages.
void ClaimAssetsFolder();

/// Throws unless the folder is the default one, or was claimed.
void RequireOwnAssetsFolder();

/// Deletes every folder in it, and every file that doesn't end in ".sv"; of a link only the link. Throws as
/// RequireOwnAssetsFolder does, and at the first thing that can't be deleted.
void EmptyAssetsFolder();

}   // namespace startup
