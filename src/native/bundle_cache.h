#pragma once

#include "native/paths.h"

#include <string>
#include <string_view>

namespace native {

/// The two plain files into which the client splits a packaged asset file with the option SepFile. The client never
/// compares them with the packages: whoever changes a packaged file deletes its pair.
struct BundleCachePair
{
    /// `resourcePath` is the file's path in the packages, in any case and with either slash. The caller has made sure
    /// that it stays below a folder.
    BundleCachePair(std::string_view cacheFolder, std::string_view resourcePath)
    {
        AppendPath(bundle, resourcePath);
        LowerCase(bundle);
        bundle.insert(0, cacheFolder.substr(0, cacheFolder.size() - cacheFolder.ends_with('/')));
        header = bundle + ".dep";
    }

    std::string bundle;
    std::string header;
};

}   // namespace native
