#pragma once
#include "engine/render/Renderers.h"

namespace engine {

// Many small sprites. Starts anew whenever it becomes active.
class ParticleSystem : public Renderer {
public:
    // A value between two, drawn for each particle.
    struct Span {
        float From = 0, To = 0;
        Span() = default;
        Span(float value) : From(value), To(value) {}
        Span(float from, float to) : From(from), To(to) {}
    };
    enum class Shape { Point, Circle, Edge, Cone, Box };
    struct Burst { float Time = 0; int Count = 10; };

    // All may be written while it plays.
    std::shared_ptr<engine::Sprite> Sprite;
    float Duration = 1;
    bool Looping = false;
    bool PlayOnWake = true;
    bool RealTime = false;           // ignores the time scale
    bool InWorld = true;             // particles stay behind when the node moves
    float StartDelay = 0;
    Span StartLifetime{1};
    float LifetimeFactor = 1;
    Span StartSpeed{50};
    Span StartSize{10};
    Span StartRotation{0};           // degrees
    Color StartColor = White;
    Color StartColorTo = White;      // each particle starts between the two
    Span Spin{0};                    // degrees per second
    float Rate = 10;                 // particles per second
    float EmissionFactor = 1;
    std::vector<Burst> Bursts;
    int MaxParticles = 200;
    Shape EmitFrom = Shape::Point;
    Vector2 ShapeSize{0, 0};         // circle: radius in x; cone: radius and half angle
    float Gravity = 0;               // units per second squared, downwards
    float Drag = 0;                  // per second
    std::shared_ptr<Curve> SizeOverLife;
    std::shared_ptr<Gradient> ColorOverLife;

    void Play(bool withChildren = true);
    void Stop(bool withChildren = true);  // living particles finish
    void Clear(bool withChildren = true);
    void Emit(int count);
    bool IsPlaying() const;               // emitting, or any particle alive
    int ParticleCount() const;

    Rect Bounds() const override;
    void Draw(DrawList& list) override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateFrame() override;
    ParticleSystem();
    ~ParticleSystem() override;

private:
    struct State;
    std::unique_ptr<State> _state;
};

}  // namespace engine
