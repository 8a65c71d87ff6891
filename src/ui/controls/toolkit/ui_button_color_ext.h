#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/maths/color.h"

namespace ui {

using namespace engine;

/// Tints several objects while its own is pressed or under the mouse, such as all labels of a link. It sets itself up
/// at its start, or when a member needs it before; with nothing to colour on its own object it disables itself.
class UIButtonColorExt final : public Component
{
public:
    static void Describe(ClassRecord<UIButtonColorExt>& c);

    using Objects = std::vector<Handle<GameObject>>;
    /// Empty: its own object. Destroyed ones are dropped.
    const Objects& TweenTargets() const { return m_targets->objects; }
    void SetTweenTargets(Objects objects) { m_targets = std::make_shared<Targets>(std::move(objects)); }
    /// Adds its own object to the targets of `other`, which may be itself, and shares that list from then on.
    void Join(UIButtonColorExt& other);

    Color hover{0.6f, 1, 0.2f, 1};
    Color pressed{0.5f, 0.5f, 0.5f, 1};
    float duration = 0.2f;   // seconds

    /// What the targets return to, but for those that share its list, which have their own: at first the colour of its
    /// own object.
    Color DefaultColor();
    void SetDefaultColor(const Color& color);

    void OnPress(bool isPressed);
    void OnHover(bool isOver);

private:
    struct Targets
    {
        explicit Targets(Objects list = {}) : objects(std::move(list)) {}
        Objects objects;
        bool areStopped = false;   // by one of those who share them, and not tweened since
    };

    void Start() override { SetUp(); }
    void Enabled() override;
    void Disabled() override;

    void SetUp();
    /// Null: back to what each target had.
    void TweenTo(const Color* color);
    Color DefaultColorOf(const GameObject& target);
    void DropDestroyedTargets();

    std::shared_ptr<Targets> m_targets = std::make_shared<Targets>();
    Color m_defaultColor = Color::White();
    bool m_isSetUp = false;
    bool m_isHighlighted = false;
};

}   // namespace ui
