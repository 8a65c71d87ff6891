#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/render/material_loan.h"

namespace effects {

using namespace engine;

/// Flashes, glows and fades of a character: requests that move values of its skinned renderers' materials to targets, hold
/// them, and end. One shows at a time: the newest, and after it the living one that ends last, which goes on from the
/// values on the screen. Those that no living request moves are the materials' own again.
/// What the character puts on during a request follows from the next one on: repeat the one that holds.
class TweenShaderEffect final : public Component
{
    /// The values that it drives.
    enum Slot
    {
        Hit,
        FresnelPower,
        Alphabias,
        MainColor,
        FresnelColor,
        SlotCount
    };
    /// By slot; a number is the x.
    using Values = std::array<std::optional<Vector4>, SlotCount>;

public:
    /// One request. Its times are game time.
    struct MaterialData
    {
        /// For a name that the component doesn't drive, both throw std::invalid_argument.
        void SetValue(ShaderName property, float value) { targets[SlotOf(property)] = {value, 0, 0, 0}; }
        void SetColor(ShaderName property, const Color& color) { targets[SlotOf(property)] = color.ToVector(); }

        int Id = 0;
        float StartTime = 0;
        float Duration = 0;   // when the targets are reached
        float LifeTime = 0;   // when it ends
        Values targets;
    };

    static void Describe(ClassRecord<TweenShaderEffect>& c);

    /// Gets or adds the component, and plays a request that replaces one of the same id: `duration` seconds to the
    /// targets, which then hold for `lifeTime` seconds. Null without an object.
    static TweenShaderEffect* Begin(GameObject* go, int id, float duration, float lifeTime, float hit,
                                    const Color& mainColor, float fresnelPower, const Color& fresnelColor);
    static TweenShaderEffect* Begin(GameObject* go, int id, float duration, float lifeTime, float alpha);
    /// Gives a request other targets; its times stay.
    static void ChangeColorData(GameObject* go, int id, float hit, const Color& mainColor, float fresnelPower,
                                const Color& fresnelColor);
    static void Stop(GameObject* go, int id);

    /// Forgets all requests, restores the materials and disables it. Disabling does the same.
    void Stop();
    /// Stores a request and shows it.
    void Play(const MaterialData& data);

private:
    struct Target
    {
        Handle<Renderer> renderer;
        Values start;   // of the present tween; only those that its material has
    };

    /// Takes the renderers' own materials: scripts dye a figure by its `sharedMaterial`, and its copies flash apart.
    void Created() override;
    void Disabled() override;
    void Update(float dt) override;

    static const ShaderName& NameOf(std::size_t slot);
    static std::size_t SlotOf(ShaderName property);
    static MaterialData NewRequest(int id, float duration, float lifeTime);
    MaterialData* Find(int id);
    /// Those that the target has.
    void Write(const Target& target, const Values& values);
    void Reach(const MaterialData& data);
    void Remove(const std::function<bool(const MaterialData&)>& isMeant);
    void MoveOn();

    std::vector<MaterialData> m_materialDatas;
    std::optional<int> m_currentId;
    bool m_isHolding = false;   // the current request's targets are written
    std::vector<Target> m_targets;
    MaterialLoan m_loan;
};

}   // namespace effects
