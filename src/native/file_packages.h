#pragma once

#include <string>

// The files of the game, found by path in five layers of package files and plain files.
//
// A layer is a base folder with the packages opened on it, one for each folder of the game ("lua", "configs", ...). A
// path is relative to the base folders; one that begins with a layer's base folder is cut to that. Its first component
// picks the package. A folder without a package ("ui", sound banks) is one of plain files, and so is everything outside
// the base folders. Case doesn't count, and slashes, "." and ".." may be written in any way.
//
// The layers are asked in the order 0, 1, 2, 4, 3: the debug folder comes before all, what lies in the writable folder
// (patched packages, patched plain files) before what was shipped. In each layer the plain file comes first, where the
// layer allows it, then its package. The first that has the file decides, even when it then can't be read.
//
// Of a folder that is patched, the layers show what its last whole update has left: see commits.h.
//
// Layers are set up and packages opened and closed while nothing is read; reads may come from several threads at once.
// A flag is an integer, 0 for false. A length may or may not count the zero that ends a text. Nothing here raises.
namespace native {

/// Where the application's read-only assets lie: "assets://x" is x in this folder, in every path given to this library.
void SetAssetsFolder(const std::string& path);

/// Both forget all layers, packages and the algorithm.
int exp_af_Initialize() noexcept;
int exp_af_Finalize() noexcept;

/// Packages made for another algorithm don't open.
void exp_af_SetAlgorithmID(int id) noexcept;

/// Begins the layer (0 to 4) anew, without packages. False when the folder doesn't exist; the layer is then never asked.
int exp_af_InitPackageLayer(int layer, const char* path, int allowPlainFiles) noexcept;
/// The layer's base folder; "" before it is begun.
std::string LayerFolder(int layer);
/// Accepted for every layer: nothing is written through one.
void exp_af_SetReadOnly(int layer, int readOnly) noexcept;
/// Whether the names inside the layer's packages begin with the package's folder ("lua/main.lua", not "main.lua").
void exp_af_SetKeepFullPath(int layer, int keepFullPath) noexcept;

/// Opens a package file, relative to the layer's base folder, for the files below `folder`. It replaces a package that
/// the layer has for this folder.
int exp_af_OpenFilePackage(int layer, const char* packageFile, int packageFileLength, const char* folder,
                           int folderLength) noexcept;
/// Plain files can still be read afterwards.
void exp_af_CloseAllFilePackages() noexcept;

/// Reads a whole file into a new buffer, which the caller gives back with exp_af_ReleaseFileBuffer. An empty file has a
/// buffer too. After a failed read the buffer is null and the length 0.
int exp_af_ReadFileAllBytes(const char* path, int pathLength, char** data, int* length) noexcept;
/// The same for plain files only.
int exp_af_ReadSepFileAllBytes(const char* path, int pathLength, char** data, int* length) noexcept;
void exp_af_ReleaseFileBuffer(void* data) noexcept;

int exp_af_IsFileExist(const char* path) noexcept;

}   // namespace native
