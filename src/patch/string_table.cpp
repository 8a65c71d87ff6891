/*
 * Loads an XML list of text pairs into a map that the index operator then searches, and offers a
 * helper that makes a URL unique for each request.
 */
#include "patch/string_table.h"

#include "engine/files/xml.h"

#include <chrono>
#include <random>

namespace patch {

bool StringTable::LoadText(std::string_view content)
{
    // Clearing comes before parsing, so after a failed load the entries of an earlier one are gone
    // too.
    m_stringMap.clear();
    pugi::xml_document document;
    pugi::xml_node root;
    try {
        root = engine::ParseXml(document, content);
    } catch (const engine::XmlError& error) {
        if (error.isRootMissing)
            return false;
        throw;
    }
    for (const pugi::xml_node child : root.children()) {
        if (child.type() != pugi::node_element)
            continue;
        if (!child.first_attribute())
            return false;
        const pugi::xml_attribute origin = child.attribute("origin");
        const pugi::xml_attribute translation = child.attribute("translation");
        if (origin && translation)
            m_stringMap[origin.value()] = translation.value();
    }
    return true;
}

std::string StringTable::operator[](std::string_view origin) const
{
    const auto found = m_stringMap.find(origin);
    return found == m_stringMap.end() ? std::string(origin) : found->second;
}

std::string Utility::AddRandomParamToUrl(const std::string& url)
{
    std::mt19937 random(static_cast<unsigned>(std::chrono::system_clock::now().time_since_epoch().count()));
    const int number = std::uniform_int_distribution(0, 2147483646)(random);
    return url + (url.find('?') == std::string::npos ? '?' : '&') + "r=" + std::to_string(number);
}

}   // namespace patch
