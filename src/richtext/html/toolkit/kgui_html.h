#pragma once

#include "engine/toolkit/widgets/ui_label.h"
#include "engine/toolkit/widgets/ui_root.h"
#include "richtext/html/ht_compiler.h"

namespace richtext {

using namespace engine;

enum class AutoScrollType
{
    MANUAL,
    AUTO_TOP,
    AUTO_BOTTOM
};

/// Shows an HTML text (html/layout.cpp tells the tags) in a toolkit panel, from its position to the right and down.
///
/// Each update makes all its children anew, but for those of "gameobj" tags with an id: these stay while the text has
/// that id, and so does what somebody has put below them.
class KGUIHTML final : public Component
{
public:
    static void Describe(ClassRecord<KGUIHTML>& c);

    /// None shows what was last drawn.
    const std::optional<std::string>& Html() const { return _html; }
    /// Another text is drawn in the next Update step.
    void SetHtml(std::optional<std::string> text);
    // Both draw at once.
    void ForceHtmlText(std::optional<std::string> text);
    void ForceUpdate();
    /// Units, as last drawn; while that is 0 it is drawn first.
    int TotlaHeight();
    int TotalWidth();

    int maxLineWidth = 0;                                 // units; below 1: the screen's width
    AutoScrollType autoScroll = AutoScrollType::MANUAL;   // of the scroll view above it, after each update
    int depth = 0;                                        // of its labels and sprites
    LabelOverflow labelOverflow = LabelOverflow::ShrinkContent;
    LabelCrispness labelCrispness = LabelCrispness::OnDesktop;
    AssetRef<Font> defaultFont;         // the face "default"
    Handle<engine::Transform> target;   // not used
    bool forceUpdateNow = false;        // asks for one update

    /// What a clicked link sends: calls the scripts' hook "OnClickHTML".
    void onLinkClicked(GameObject* clicked);

    // For the device.

    struct Settings
    {
        Handle<UIRoot> root;
        Handle<Font> defaultFont;
        int depth;
        LabelOverflow labelOverflow;
        LabelCrispness labelCrispness;
    };
    /// Of the one that is being drawn, or was last.
    inline static Settings current{{}, {}, 0, LabelOverflow::ShrinkContent, LabelCrispness::OnDesktop};
    /// The object that is kept for a "gameobj" id, which stays over this update; null when there is none.
    GameObject* Reuse(std::string_view id);
    void Keep(std::string_view id, GameObject& object);

private:
    void Update(float) override;
    void Destroyed() override { compiler = nullptr; }
    void UpdateHTML();
    void CompileAndDraw(HtCompiler& layout);
    void DestroyDrawnChildren();
    void DestroyUnusedGameObjects();

    std::optional<std::string> _html = "";
    bool NeedUpdate = false;
    bool m_isUpdating = false;
    int height = 0;
    int width = 0;
    Pooled<HtCompiler> compiler;
    std::map<std::string, Handle<GameObject>> gameobjs;
    std::map<std::string, Handle<GameObject>> gameobjinuse;   // of those, what this update has drawn
};

/// On each label and sprite of a link.
class KGUILinkText final : public Component
{
public:
    static void Describe(ClassRecord<KGUILinkText>& c) { c.Field("linkText", &KGUILinkText::linkText); }

    std::string linkText;                 // the "href" up to its first "#"
    std::shared_ptr<const HtSpan> span;   // the innermost around a label; may be null
};

class KGUIHtmlComponent : public Component
{
public:
    static void Describe(ClassRecord<KGUIHtmlComponent>& c) { c.Field("param", &KGUIHtmlComponent::param); }

    std::string param;
};

/// Beside a KGUILinkText: a click calls the scripts' hook "OnClickHTML" with `param`.
class ECTextItemComponent final : public KGUIHtmlComponent
{
public:
    static void Describe(ClassRecord<ECTextItemComponent>& c);

    void OnClick();
};

}   // namespace richtext
