/*
 * Pops up canvas texts that an animation clip moves, and hides them when their time is over.
 * Clips, fonts and sprites are registered by name in one store that all HUDText3 share. Add takes
 * an entry from the pool, dresses it from that store and starts the clip through PlayMove. Update
 * then ends each entry that has outlived its own time plus animTime, which is one value for all
 * texts of the component.
 */
#include "ui/hud/texts/hud_text3.h"

#include "engine/core/log.h"
#include "resources/loading/resource_manager.h"

namespace ui {

namespace {

struct ClipTextStatics
{
    CanvasTextAssets assets;
    RegisteredNames<AssetRef<AnimationClip>> animClips;
};

ClipTextStatics& ClipTexts()
{
    // Never destroyed, so a load that finishes late still has a place to register its clip.
    static auto& statics = *new ClipTextStatics;
    return statics;
}

}   // namespace

void HUDText3::Describe(ClassRecord<HUDText3>& c)
{
    c.Field("moveAnim", &HUDText3::moveAnim);
    c.Field("animTime", &HUDText3::animTime);
    c.Property("isVisible", &HUDText3::isVisible);
    c.Method("Add", &HUDText3::Add);
    c.Method("Clear", &HUDText3::Clear);
    c.Static("AddAnimClip", &AddAnimClip);
    c.Static("CreateQGUIFont", &CreateQGUIFont);
    c.Static("AddEffectSprite", &AddEffectSprite);
}

void HUDText3::AddAnimClip(std::string animName, std::string path)
{
    resources::ResourceManager::AsyncLoadResourceAndCleanUp(
        path, false, false, [animName, path](const AssetRef<Asset>& asset) {
            // The null test comes first, since Class() is read through the asset. The type test is
            // what makes the cast below valid.
            if (!asset)
                Log::Warning("Failed to load hud anim " + animName);
            else if (!asset->Class().IsA(ClassOf<AnimationClip>()))
                Log::Warning("The anim asset " + path + " is not AnimationClip asset");
            else
                ClipTexts().animClips.Add(animName, static_cast<AnimationClip*>(asset.Get()));
        });
}

void HUDText3::CreateQGUIFont(std::string fontName, std::string prefabPath)
{
    ClipTexts().assets.LoadFont(std::move(fontName), std::move(prefabPath));
}

void HUDText3::AddEffectSprite(std::string spriteName, std::string path)
{
    ClipTexts().assets.LoadSprite(std::move(spriteName), std::move(path));
}

void HUDText3::Add(std::string_view text, std::string_view fontName, int fontSize, float lifeTime,
                   std::string_view effectName, bool isCrit, std::string_view animName, const Vector3& offset)
{
    if (!IsEnabled())
        return;
    Entry& entry = BeginCanvasText(m_entries, Object(), counter);
    entry.liftTime = FiniteOrZero(lifeTime);
    engine::Transform& label = entry.label->Transform();
    label.SetSiblingIndex(label.Parent()->ChildCount() - 1);
    entry.root->Transform().SetLocalPosition(IsFinite(offset) ? offset : Vector3{});
    entry.Dress(ClipTexts().assets, fontName, fontSize, effectName, isCrit);
    // A clip that is still loading counts as unknown too, because AddAnimClip registers it only
    // when the load is done.
    if (AnimationClip* clip = ClipTexts().animClips.Find(animName))
        moveAnim = clip;
    if (moveAnim)
        PlayMove(*entry.animRoot);
    else
        entry.label->SetColor(Color::White());
    entry.label->SetText(text);
    entry.root->SetActive(true);
}

void HUDText3::PlayMove(GameObject& animRoot)
{
    auto& anim = animRoot.GetOrAdd<Animation>();
    anim.playAutomatically = false;
    if (!anim.GetClip(moveAnim->Name()))
        anim.AddClip(moveAnim, moveAnim->Name());
    // Live texts that started with another clip now end by this length too. With a lifeTime of 1
    // and a clip of 0.5 seconds, a text goes once it is older than 1.5 seconds.
    animTime = moveAnim->Length();
    anim.clip = moveAnim;
    anim.Stop();   // after Clear it may still be playing
    anim.Play();
}

void HUDText3::Delete(Entry& ent)
{
    if (m_entries.End(ent) && ent.root)
        ent.root->SetActive(false);
}

void HUDText3::Clear()
{
    while (isVisible())
        m_entries.End(*m_entries.Live().front());
}

void HUDText3::Update(float)
{
    m_entries.VisitNewestFirst([this](Entry& entry) {
        if (entry.root && entry.Age() - entry.liftTime <= animTime)
            entry.root->SetActive(true);
        else
            Delete(entry);
    });
}

void HUDText3::Disabled()
{
    // Texts that have a root stay live and their age goes on in real time, so the next Update may
    // end them at once.
    m_entries.VisitNewestFirst([this](Entry& entry) {
        if (!entry.root)
            Delete(entry);
    });
}

}   // namespace ui
