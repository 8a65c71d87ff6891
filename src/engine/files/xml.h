#pragma once

#include <pugixml.hpp>
#include <stdexcept>
#include <string>
#include <string_view>

// XML is read with pugixml; this adds what it leaves open.
namespace engine {

class XmlError : public std::runtime_error
{
public:
    XmlError(const std::string& text, bool noRoot) : std::runtime_error(text), isRootMissing(noRoot) {}

    const bool isRootMissing;   // the text has no element at all
};

/// Reads `text` into `document` and returns the root element. Throws XmlError; what came before the fault is in the
/// document all the same.
pugi::xml_node ParseXml(pugi::xml_document& document, std::string_view text);

/// The value of an attribute that must be there; throws XmlError when it isn't.
std::string RequireAttribute(pugi::xml_node element, const char* name);

/// For those who write XML by hand: & < > " ' as entities.
std::string EscapeXml(std::string_view text);

}   // namespace engine
