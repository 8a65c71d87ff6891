/*
 * Parses a text into a caller's pugi document, insists on exactly one root element, and offers
 * help for reading attributes and writing text. Failures are thrown as XmlError, whose flag is
 * true only when no root element was found.
 */
#include "engine/files/xml.h"

#include <algorithm>
#include <utility>

namespace engine {

pugi::xml_node ParseXml(pugi::xml_document& document, std::string_view text)
{
    // As a fragment, since the parser would drop text outside the root without a word.
    const pugi::xml_parse_result result =
        document.load_buffer(text.data(), text.size(), pugi::parse_default | pugi::parse_fragment, pugi::encoding_utf8);
    auto fail = [&](const char* what, std::ptrdiff_t offset) {
        // Counts the line ends before the offset: after two of them the line is 3.
        const auto line = 1 + std::count(text.begin(), text.begin() + offset, '\n');
        throw XmlError(std::string("XML: ") + what + " in line " + std::to_string(line), false);
    };
    if (!result)
        fail(result.description(), result.offset);

    pugi::xml_node root;
    // White space around the root makes no node under the default options, and comments pass by.
    for (pugi::xml_node node : document.children()) {
        if (node.type() == pugi::node_pcdata || node.type() == pugi::node_cdata)
            fail("text outside the root element", node.offset_debug());
        // The exchange stores this element and returns the former one, which is null for the first
        // and so only fails at the second.
        if (node.type() == pugi::node_element && std::exchange(root, node))
            fail("a second root element", node.offset_debug());
    }
    // An empty text also ends here, since a fragment may be empty.
    if (!root)
        throw XmlError("XML: no root element", true);
    // A handle into `document`, which must outlive it.
    return root;
}

std::string RequireAttribute(pugi::xml_node element, const char* name)
{
    // A null element gives a null attribute, so a missing element is reported below too.
    const pugi::xml_attribute attribute = element.attribute(name);
    if (!attribute) {
        const std::string place = element ? std::string("in <") + element.name() + '>' : "since its element is missing";
        throw XmlError(std::string("XML: no attribute \"") + name + "\" " + place, false);
    }
    return attribute.value();
}

std::string EscapeXml(std::string_view text)
{
    std::string escaped;
    for (char c : text) {
        switch (c) {
        case '&':
            escaped += "&amp;";
            break;
        case '<':
            escaped += "&lt;";
            break;
        case '>':
            escaped += "&gt;";
            break;
        case '"':
            escaped += "&quot;";
            break;
        case '\'':
            escaped += "&apos;";
            break;
        default:
            escaped += c;
        }
    }
    return escaped;
}

}   // namespace engine
