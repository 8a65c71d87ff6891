#pragma once

#include <map>
#include <string>
#include <string_view>

namespace patch {

/// Translates the texts of the update screens:
///
///     <table> <text origin="download error" translation="下载错误"/> ... </table>
class StringTable
{
public:
    /// Replaces all entries. Returns false for a text without a root element, and at a child without any attribute,
    /// where it stops. Throws engine::XmlError for malformed XML.
    bool LoadText(std::string_view content);

    /// The translation, or `origin` itself when there is none.
    std::string operator[](std::string_view origin) const;

private:
    std::map<std::string, std::string, std::less<>> m_stringMap;
};

struct Utility
{
    /// Appends "r=" and a random number to the query, so that no cache on the way answers with an old copy.
    static std::string AddRandomParamToUrl(const std::string& url);
};

}   // namespace patch
