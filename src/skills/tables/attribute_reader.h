#pragma once

#include "engine/files/xml.h"

#include <optional>

namespace skills {

/// The attributes of one element of a table. An absent one reads as 0, false or none; text that is not of the kind that
/// is asked for throws an XmlError, which names file, element and attribute.
class AttributeReader
{
public:
    AttributeReader(const char* file, pugi::xml_node element) : m_file(file), m_element(element) {}

    bool HasTag(std::string_view tag) const { return tag == m_element.name(); }
    /// Calls `read` with each child element, in the file's order. Stops and returns false as soon as `read` does.
    template <class F>
    bool EachChild(F read) const
    {
        for (pugi::xml_node child : m_element.children()) {
            if (child.type() == pugi::node_element && !read(AttributeReader(m_file, child)))
                return false;
        }
        return true;
    }

    int Integer(const char* name) const;
    template <class E>
    E Enumerator(const char* name) const
    {
        return static_cast<E>(Integer(name));
    }
    float Float(const char* name) const;
    /// An integer other than 0.
    bool Flag(const char* name) const { return Integer(name) != 0; }
    /// The same, but it may be empty too.
    bool FlagOrEmpty(const char* name) const { return *m_element.attribute(name).value() && Flag(name); }
    /// The integer 1.
    bool StrictFlag(const char* name) const { return Integer(name) == 1; }
    /// "true" or "false", in any letter case.
    bool Boolean(const char* name) const;
    std::optional<std::string> String(const char* name) const;
    /// Throws when it is absent.
    std::string_view RequiredString(const char* name) const;

private:
    [[noreturn]] void Fail(const char* name, const char* expected) const;

    const char* m_file;
    pugi::xml_node m_element;
};

}   // namespace skills
