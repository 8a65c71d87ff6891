/*
 * Turns the attribute texts of a table element into typed values. A lookup that finds nothing
 * yields a null attribute, and each reader decides what that means: zero, false, no value or, for
 * RequiredString, an error. Text of the wrong kind ends in Fail, which throws, so the code after
 * such a check can rely on the value.
 */
#include "skills/tables/attribute_reader.h"

#include "engine/maths/numbers.h"

#include <strings.h>

namespace skills {

int AttributeReader::Integer(const char* name) const
{
    const pugi::xml_attribute attribute = m_element.attribute(name);
    const std::optional<int> number = attribute ? engine::ParseInt(attribute.value()) : 0;
    if (!number)
        Fail(name, "an integer");
    return *number;
}

float AttributeReader::Float(const char* name) const
{
    const pugi::xml_attribute attribute = m_element.attribute(name);
    const std::optional<float> number = attribute ? engine::ParseFloat(attribute.value()) : 0.0f;
    // Infinity and NaN are refused as well, since one such time would spoil every sum it enters,
    // such as a skill's TTL.
    if (!number || !std::isfinite(*number))
        Fail(name, "a number");
    return *number;
}

bool AttributeReader::Boolean(const char* name) const
{
    const char* text = m_element.attribute(name).as_string("false");
    if (strcasecmp(text, "true") == 0)
        return true;
    if (strcasecmp(text, "false") != 0)
        Fail(name, "true or false");
    return false;
}

std::optional<std::string> AttributeReader::String(const char* name) const
{
    const pugi::xml_attribute attribute = m_element.attribute(name);
    // A present but empty attribute gives an empty string, not none.
    return attribute ? std::optional<std::string>(attribute.value()) : std::nullopt;
}

std::string_view AttributeReader::RequiredString(const char* name) const
{
    const pugi::xml_attribute attribute = m_element.attribute(name);
    if (!attribute)
        Fail(name, "a text");
    // The view points into the XML document's memory, so a caller that keeps the text must copy
    // it.
    return attribute.value();
}

void AttributeReader::Fail(const char* name, const char* expected) const
{
    auto quoted = [](pugi::xml_attribute attribute) { return '"' + std::string(attribute.value()) + '"'; };
    // The ID, if there is one, tells apart elements that share a tag.
    const pugi::xml_attribute id = m_element.attribute("ID"), found = m_element.attribute(name);
    throw engine::XmlError(std::string(m_file) + ": " + expected + " expected in attribute \"" + name + "\" of <" +
                               m_element.name() + (id ? " ID=" + quoted(id) : "") + ">, found " +
                               (found ? quoted(found) : "none"),
                           false);
}

}   // namespace skills
