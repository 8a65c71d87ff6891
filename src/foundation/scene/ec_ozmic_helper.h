#pragma once

#include "engine/core/log.h"
#include "engine/core/scene/game_object.h"
#include "engine/render/textures/texture.h"

#include <initializer_list>

namespace foundation {

using namespace engine;

/// Small services for scene objects, colours and the engine's log.
struct ECOzmicHelper
{
    using Names = std::initializer_list<std::string_view>;

    /// The object at a path below `obj` (names joined by "/"); null when there is none, or no `obj`.
    static GameObject* FindChild(GameObject* obj, std::string_view name);
    /// Path after path, each from where the last one led; `obj` itself for no names.
    static GameObject* FindChild(GameObject* obj, Names childNames);
    /// `obj` itself or the first below it with exactly this name, depth first.
    static GameObject* FindChildRecursively(GameObject* obj, std::string_view name);

    // The same for a component of what is found.
    template <class T>
    static T* FindChild(GameObject* obj, std::string_view childName)
    {
        return ComponentOf<T>(FindChild(obj, childName));
    }
    template <class T>
    static T* FindChildComponent(GameObject* obj, Names childNames)
    {
        return ComponentOf<T>(FindChild(obj, childNames));
    }
    template <class T>
    static T* FindChildComponentRecursively(GameObject* obj, std::string_view childName)
    {
        return ComponentOf<T>(FindChildRecursively(obj, childName));
    }

    // For what must be there: they throw an error that names what is missing.
    static GameObject& RequireChild(GameObject* obj, std::string_view name);
    static GameObject& RequireChild(GameObject* obj, Names childNames);
    template <class T>
    static T& RequireChild(GameObject* obj, std::string_view name)
    {
        if (T* component = FindChild<T>(obj, name))
            return *component;
        RaiseNoComponent(obj, ClassOf<T>(), name);
    }
    template <class T>
    static T& RequireChild(GameObject* obj, Names childNames)
    {
        if (T* component = FindChildComponent<T>(obj, childNames))
            return *component;
        RaiseNoComponent(obj, ClassOf<T>(), childNames);
    }

    /// Direct children whose own flag is set.
    static int ActivedChildCount(const Transform& trans);

    /// A picture whose alpha comes from elsewhere: a byte for every pixel, row by row from the bottom up. None when the
    /// picture can't be read or has another number of pixels.
    static AssetRef<Texture2D> GenAlphaTexFromJPG(std::string_view jpgdata, std::string_view alpha_data);

    /// Joins the meshes of the object and all below it, which may no longer move against each other.
    static void StaticBatching(GameObject& go);

    // Colours as numbers: 0xAARRGGBB.
    static constexpr std::uint8_t GetAlpha(std::uint32_t c) { return static_cast<std::uint8_t>(c >> 24); }
    static constexpr std::uint8_t GetRed(std::uint32_t c) { return static_cast<std::uint8_t>(c >> 16); }
    static constexpr std::uint8_t GetGreen(std::uint32_t c) { return static_cast<std::uint8_t>(c >> 8); }
    static constexpr std::uint8_t GetBlue(std::uint32_t c) { return static_cast<std::uint8_t>(c); }
    static constexpr Color32 UInt32ToColor32(std::uint32_t c)
    {
        return {GetRed(c), GetGreen(c), GetBlue(c), GetAlpha(c)};
    }
    static constexpr bool Color32Equal(Color32 c, std::uint8_t r, std::uint8_t g, std::uint8_t b, std::uint8_t a)
    {
        return c == Color32{r, g, b, a};
    }
    /// "ff8000": red, green and blue.
    static std::string RGBHexString(Color32 color);

    /// The length on the ground.
    static float GetMagnitudeH(const Vector3& v) { return std::sqrt(v.x * v.x + v.z * v.z); }

    /// A function, or an object and its method, that hears of the engine's log; once however often it is registered.
    template <class... Handler>
    static void RegisterLogCallback(Handler... handler)
    {
        UnregisterLogCallback(handler...);
        Log::Received().Add(handler...);
    }
    template <class... Handler>
    static void UnregisterLogCallback(Handler... handler)
    {
        Log::Received().Remove(handler...);
    }
    /// The kind that a message of the engine deserves: one known error is only a warning.
    static LogKind PreprocessLog(std::string_view condition, LogKind type);

private:
    template <class T>
    static T* ComponentOf(GameObject* object)
    {
        return object ? object->Get<T>() : nullptr;
    }
    [[noreturn]] static void RaiseNoComponent(GameObject* obj, const ClassInfo& type, std::string_view name);
    [[noreturn]] static void RaiseNoComponent(GameObject* obj, const ClassInfo& type, Names childNames);
};

}   // namespace foundation
