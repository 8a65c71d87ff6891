#pragma once

#include "engine/render/facing/line_renderer.h"

namespace world {

using namespace engine;

/// Draws a throwing arc from `startpos` to `endpos` with a line renderer. Its start step sets `speed` to 50 and both ends
/// to its object's position, so SetData belongs after that.
class GameLogicDrawLine final : public Component
{
public:
    static void Describe(ClassRecord<GameLogicDrawLine>& c);

    void SetData(float _speed, float _density, const Vector3& _endpos, const Vector3& _startpos, float _aspectratio,
                 float _progress);
    /// "_MainColor" of the line's own material.
    void ChangeMatColor(float r, float g, float b, float a);
    /// Nothing for an index that the line doesn't have.
    void SetLine(int index, const Vector3& position);
    /// Point `index`, from 0 to `density`, of the arc as of the last frame. The last lies a little short of the end's height.
    Vector3 GetPosition(float index) const;
    /// Whether a collider lies between the point of the call before and this one. After a hit, the next call starts at the
    /// object's position.
    bool Cast(const Vector3& currentPoint);

    Handle<LineRenderer> line;   // its object's unless set
    int density = 50;            // segments of the whole arc
    float speed = 50;            // horizontal, in units a second; 0 stops the drawing
    Vector3 startpos;
    Vector3 endpos;
    float aspectratio = 0.5f;   // height by horizontal length
    float progress = 1;         // the share that is drawn

private:
    void Start() override;
    void Update(float dt) override;
    int PointCount() const;

    Vector3 prevPoint;
    float addspeed = 0;   // the gravity that gives the arc its height
    float time = 0;       // seconds of flight
    float height = 0;
};

}   // namespace world
