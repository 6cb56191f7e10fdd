#pragma once
#include <optional>

#include "engine/render/Renderers.h"

namespace engine {

// Many small sprites. Starts anew whenever it becomes active. What is out of view costs nothing: where
// a particle is follows from its age, and those that should have come meanwhile are made up for.
class ParticleSystem : public Renderer {
public:
    // A value between two, drawn for each particle. Files write a number or [from, to].
    struct Span {
        float From = 0, To = 0;
        Span() = default;
        Span(float value) : From(value), To(value) {}
        Span(float from, float to) : From(from), To(to) {}
    };
    // Where particles start and fly to: from the point or circle outwards, from the edge or cone
    // upwards, in the box upwards. All in the node's frame.
    enum class Shape { Point, Circle, Edge, Cone, Box };
    struct Burst {
        float Time = 0;
        int Count = 10;
    };

    // All may be written while it plays.
    std::shared_ptr<engine::Sprite> Sprite;
    float Duration = 1;
    bool Looping = false;
    bool PlayOnWake = true;
    bool RealTime = false;  // ignores the time scale
    bool InWorld = true;    // particles stay behind when the node moves
    float StartDelay = 0;
    Span StartLifetime{1};
    float LifetimeFactor = 1;
    Span StartSpeed{50};
    Span StartSize{10};     // of the sprite's longer side
    Span StartRotation{0};  // degrees
    Color StartColor = White;
    Color StartColorTo = White;  // each particle starts between the two
    Span Spin{0};                // degrees per second
    float Rate = 10;             // particles per second
    float EmissionFactor = 1;
    std::vector<Burst> Bursts;
    int MaxParticles = 200;
    Shape EmitFrom = Shape::Point;
    Vector2 ShapeSize{0, 0};  // circle: radius in x; edge: length in x; cone: radius and half angle; box: both sides
    float Gravity = 0;        // units per second squared, downwards
    float Drag = 0;           // per second
    std::shared_ptr<Curve> SizeOverLife;
    std::shared_ptr<Gradient> ColorOverLife;

    void Play(bool withChildren = true);  // does nothing while it emits
    void Stop(bool withChildren = true);  // living particles finish
    void Clear(bool withChildren = true);
    void Emit(int count);
    bool IsPlaying() const;  // emitting, or any particle alive
    int ParticleCount() const;

    Rect Bounds() const override;
    void Draw(DrawList& list) override;
    void SkipDrawing() override { Update(); }
    void OnEnabled() override;
    void OnDisabled() override;

private:
    struct Particle {
        Vector2 Start, Velocity;  // in the world, or in the node's frame
        double Born;
        float Lifetime;
        Vector2 Size;  // mirrored when negative
        float Rotation, Spin;
        Color Tint;
    };
    double Now() const;
    void Update();
    void CatchUp();
    void Add(double born, Vector2 place);
    void Send(Particle& particle) const;  // from the shape
    void RemoveDead();
    Vector2 Fall() const;
    float LongestLife() const { return std::max(StartLifetime.From, StartLifetime.To) * LifetimeFactor; }
    void Widen(const Particle& particle);

    std::vector<Particle> _particles;
    bool _emits = false;
    double _played = 0;  // when it was told to
    double _start = 0;   // of the emission
    double _made = 0;    // seconds since then whose particles exist
    double _lastDeath = 0;
    float _owed = 0;                    // a share of the next particle
    std::optional<Vector2> _lastPlace;  // none at first: an effect is put to its place after it has begun
    // Where particles can be that were born within one longest life; two of them cover all living ones.
    struct Reach {
        Vector2 Min, Max;
        double Start = -1e9;
    } _reach, _reachBefore;
};

template <>
struct JsonForm<ParticleSystem::Span> {
    static constexpr bool Exists = true;
    static void Write(const ParticleSystem::Span& span, nlohmann::ordered_json& tree);
    static void Read(const nlohmann::ordered_json& tree, ParticleSystem::Span& span);
};

}  // namespace engine
