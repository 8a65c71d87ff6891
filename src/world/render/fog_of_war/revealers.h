/*
 * Circles that clear the fog of war, as pooled objects behind one interface. A pooled object is
 * reset by OnInit, given its place and radius by InitInfo, moved on by Update and handed back with
 * Release. What sets the kinds apart is how Update decides on position and validity: one copies an
 * object's position, the other counts down its time. The ids of character revealers also go into a
 * static set, which IsLive reads.
 */
#pragma once

#include "engine/core/scene/game_object.h"
#include "foundation/containers/object_pools.h"

#include <unordered_set>

namespace world {

using namespace engine;

/// Uncovers a circle of the fog of war. Main thread only.
class IFOWRevealer
{
public:
    virtual bool IsValid() const = 0;
    /// Marks it invalid.
    virtual void SetValid() = 0;
    virtual std::uint64_t GetId() const = 0;
    virtual Vector3 GetPosition() const = 0;
    virtual float GetRadius() const = 0;
    virtual void Update(int deltaMS) = 0;
    /// Gives it back to its pool.
    virtual void Release() = 0;

protected:
    // Protected and not virtual, so nobody can delete a revealer through the interface; Release is
    // the way to part with one.
    ~IFOWRevealer() = default;
};

class FOWRevealer : public foundation::PooledClassObject, public IFOWRevealer
{
public:
    void OnInit() override { Set(false, {}, 0); }
    void OnRelease() override { m_isValid = false; }

    bool IsValid() const override { return m_isValid; }
    void SetValid() override { m_isValid = false; }
    std::uint64_t GetId() const override { return 0; }
    Vector3 GetPosition() const override { return m_position; }
    float GetRadius() const override { return m_radius; }
    void Update(int) override {}
    void Release() override { PooledClassObject::Release(); }

protected:
    void Set(bool isValid, const Vector3& position, float radius)
    {
        m_isValid = isValid;
        m_position = position;
        m_radius = radius;
    }

    bool m_isValid = false;
    Vector3 m_position;
    float m_radius = 0;
};

/// Follows an object. When that is destroyed, it stays at its last place.
class FOWCharactorRevealer final : public FOWRevealer
{
public:
    static bool IsLive(std::uint64_t charaID) { return m_allChara.contains(charaID); }

    void InitInfo(std::uint64_t charaID, float radius, GameObject* object)
    {
        m_charaID = charaID;
        m_character_radius = radius;
        m_character_obj = object;
        m_allChara.insert(charaID);
        m_isValid = true;
        // Takes the object's position at once, so the circle is in place before the first regular
        // update.
        Update(0);
    }
    void OnRelease() override
    {
        m_allChara.erase(m_charaID);
        FOWRevealer::OnRelease();
    }
    std::uint64_t GetId() const override { return m_charaID; }
    void Update(int) override
    {
        // Passes the present validity on, so following the object doesn't revive a revealer that
        // SetValid has ended.
        if (m_character_obj)
            Set(m_isValid, m_character_obj->Position(), m_character_radius);
    }

private:
    inline static std::unordered_set<std::uint64_t> m_allChara;

    std::uint64_t m_charaID = 0;
    float m_character_radius = 35;
    Handle<GameObject> m_character_obj;
};

/// Stays at one place for some milliseconds.
class FOWTempRevealer final : public FOWRevealer
{
public:
    void InitInfo(const Vector3& position, float radius, int leftMS)
    {
        Set(true, position, radius);
        m_leftMS = leftMS;
    }
    void Update(int deltaMS) override
    {
        m_leftMS -= deltaMS;
        // With 100 ms and updates of 40 ms, 60 and 20 are left and it stays valid; the third
        // update gives -20 and ends it.
        m_isValid = m_leftMS > 0;
    }

private:
    int m_leftMS = 0;
};

}   // namespace world
