#pragma once

#include "engine/core/classes/class_record.h"

namespace engine {

/// A text, or any other bytes.
class TextAsset final : public Asset
{
public:
    static void Describe(ClassRecord<TextAsset>& c)
    {
        c.Weight([](const TextAsset& self) { return self.text.capacity(); });
        c.Field("text", &TextAsset::text);
    }

    std::string text;
};

}   // namespace engine
