#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/render/renderer.h"
#include "script/lua_callback.h"

namespace skills {

using namespace engine;

/// Stretches its object between the bind points of two scene objects until it is stopped, and tints the meshes below it
/// by the horizontal distance between those points.
class SkillBeamFx final : public Component
{
public:
    static void Describe(ClassRecord<SkillBeamFx>& c);

    /// The object's beam; a new one when it has none, or only one that was stopped.
    static SkillBeamFx& Of(GameObject& object);

    // Objects and bind points count from the next Play on. A bind point is an object of that name below the end's
    // object, else that object itself; without a name the end stays bound as it is. Offsets are in the bind point's
    // axes, and a "point node" has none.

    SkillBeamFx& SetStart(GameObject* start) { return Set(m_start.object, start); }
    SkillBeamFx& SetEnd(GameObject* end) { return Set(m_end.object, end); }
    SkillBeamFx& SetStBindPoint(std::optional<std::string> name) { return Set(m_start.bindPoint, std::move(name)); }
    SkillBeamFx& SetEdBindPoint(std::optional<std::string> name) { return Set(m_end.bindPoint, std::move(name)); }
    SkillBeamFx& SetStOffset(const Vector3& offset) { return Set(m_start.offset, offset); }
    SkillBeamFx& SetEdOffset(const Vector3& offset) { return Set(m_end.offset, offset); }
    SkillBeamFx& SetStIsPointNode(bool val) { return Set(m_start.isPointNode, val); }
    SkillBeamFx& SetEdIsPointNode(bool val) { return Set(m_end.isPointNode, val); }
    SkillBeamFx& SetLuaCallBack(script::LUACALLBACKFUNC cb) { return Set(m_fcCallback, std::move(cb)); }

    /// Hides its object when an end is missing.
    void Play();
    /// Calls the script once and destroys the component.
    void Stop();
    /// These two count at once.
    void ChangeStartGo(GameObject* st) { m_start.Change(st); }
    void ChangeEndGo(GameObject* ed) { m_end.Change(ed); }

    /// Appends a band of distances with its colour. The first band that holds the distance counts.
    void AddNormalStateLimitItem(float lenMin, float lenMax, const Color& color);
    /// Any state but 0 shows the colour in place of the bands'. Back in state 0 it stays until another band is entered.
    void ChangeStateAndColor(int stateID, const Color& color);

private:
    struct End
    {
        void Bind();
        void Change(GameObject* other);
        Vector3 Point() const;

        Handle<GameObject> object;
        std::optional<std::string> bindPoint;
        Handle<GameObject> bound;
        Vector3 offset;
        bool isPointNode = false;
    };
    struct LenLimitItem
    {
        float lenMin;
        float lenMax;
        Color color;
    };

    template <class T>
    SkillBeamFx& Set(T& field, std::type_identity_t<T> value)
    {
        field = std::move(value);
        return *this;
    }

    void Update(float dt) override;
    void ApplyColor(const Color& color);

    End m_start;
    End m_end;
    script::LUACALLBACKFUNC m_fcCallback;
    std::vector<LenLimitItem> m_arrNormalStateLimitItems;
    int m_iCurStateID = 0;
    int m_iNormalStateID = -1;   // the band that was applied last
    std::vector<Handle<MeshRenderer>> m_arrMeshRenderers;
    bool m_bHaveGetMR = false;   // they are collected once, as soon as the object has children
};

}   // namespace skills
