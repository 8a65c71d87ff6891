#pragma once

#include "engine/core/classes/class_record.h"
#include "resources/afile_wrapper.h"

#include <map>
#include <memory>
#include <string>

namespace resources {

using namespace engine;

/// Tables that the client's own code reads out of the resource packages, each a protocol-buffer message. Main thread only.
class ConfigMgr
{
public:
    static ConfigMgr& instance()
    {
        static ConfigMgr& manager = *new ConfigMgr;
        return manager;
    }

    /// The table of a type such as ItemConfig, which lies in "Item.bin". Read once; throws when it is missing or no such
    /// message.
    template <class T>
    const T& GetConfig()
    {
        const std::string name = TypeName<T>();
        std::shared_ptr<void>& cached = _cachedConfig[name];
        if (!cached) {
            const std::string path = FileOf(name);
            auto table = std::make_shared<T>();
            if (!table->ParseFromString(AFileWrapper::af_ReadAllBytes(path)))
                throw std::runtime_error(path + ": a " + name + " expected");
            cached = table;
        }
        return *static_cast<const T*>(cached.get());
    }

private:
    static std::string FileOf(std::string name)
    {
        constexpr std::string_view dropped = "Config";
        for (std::size_t at = 0; (at = name.find(dropped, at)) != std::string::npos;)
            name.erase(at, dropped.size());
        return "Data/ConfigBins/Client/" + name + ".bin";
    }

    std::map<std::string, std::shared_ptr<void>> _cachedConfig;   // by the type's name
};

}   // namespace resources
