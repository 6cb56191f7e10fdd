/*
 * Simulates particles without stepping them: each one keeps its birth time, start, velocity and
 * lifetime, and Draw computes place, size and colour from its age. Emission is lazy too: CatchUp
 * makes what became due since it last ran, when Draw, ParticleCount, IsPlaying, Play or Stop asks.
 * Add limits the number and has Widen keep track of the space particles can reach, which Bounds
 * reports together with an estimate for those not made yet. Particles live in the node's space or,
 * with InWorld, in the world's.
 */
#include "engine/render/ParticleSystem.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/data/Json.h"
#include "engine/render/DrawList.h"

ENUMERATION(engine::ParticleSystem::Shape, Point, Circle, Edge, Cone, Box)
RECORD(engine::ParticleSystem::Burst, void, Time, Count)
COMPONENT(engine::ParticleSystem, engine::Renderer, Sprite, Duration, Looping, PlayOnWake, RealTime, InWorld,
          StartDelay, StartLifetime, LifetimeFactor, StartSpeed, StartSize, StartRotation, StartColor, StartColorTo,
          Spin, Rate, EmissionFactor, Bursts, MaxParticles, EmitFrom, ShapeSize, Gravity, Drag, SizeOverLife,
          ColorOverLife, IsPlaying, ParticleCount, Play)

namespace engine {

namespace {

// A source of its own: what is in view must not change the game's draws.
float Pick(ParticleSystem::Span span) {
    static SeededRandom random(1);
    return span.From + float(random.Next()) * (span.To - span.From);
}

Color Mix(Color a, Color b, float share) {
    return {glm::mix(a.R, b.R, share), glm::mix(a.G, b.G, share), glm::mix(a.B, b.B, share), glm::mix(a.A, b.A, share)};
}

// Visits the nodes below, not the node itself. Since it goes all the way down, callers pass false
// to the systems found, or deeper ones would be called repeatedly.
template <class F>
void ForAllBelow(const SceneObject& node, F call) {
    for (SceneObject* child : node.Children()) {
        if (auto* system = child->Get<ParticleSystem>()) call(*system);
        ForAllBelow(*child, call);
    }
}

// How far somebody has come after a time, being slowed down.
float Way(float seconds, float drag) { return drag > 0 ? (1 - std::exp(-drag * seconds)) / drag : seconds; }
// The same for a fall from rest.
float FallenWay(float seconds, float drag) {
    // Two seconds give 2 without drag and about 1.14 with a drag of 1; callers multiply this by
    // the gravity.
    return drag > 0 ? (seconds - Way(seconds, drag)) / drag : seconds * seconds * 0.5f;
}

}  // namespace

// Equal ends are written as one number, so Read has to accept both forms.
void JsonForm<ParticleSystem::Span>::Write(const ParticleSystem::Span& span, JsonTree& tree) {
    if (span.From == span.To)
        tree = span.From;
    else
        tree = {span.From, span.To};
}
void JsonForm<ParticleSystem::Span>::Read(const JsonTree& tree, ParticleSystem::Span& span) {
    if (tree.is_number())
        span = tree.get<float>();
    else if (tree.is_array() && tree.size() == 2)
        span = {tree[0].get<float>(), tree[1].get<float>()};
    else
        throw std::runtime_error("expected a number or [from, to]");
}

// ---- playing ---------------------------------------------------------------------------------------

double ParticleSystem::Now() const { return RealTime ? Time::RealNow() : Time::Now(); }

void ParticleSystem::Play(bool withChildren) {
    if (withChildren) ForAllBelow(Node(), [](ParticleSystem& system) { system.Play(false); });
    if (_emits && _played == Now()) return;  // only just begun: a pooled effect has yet to be put to its place
    // May find that the last run has ended, which lets this call begin a new one. A run still
    // going is not restarted.
    CatchUp();
    if (_emits || !IsOn()) return;
    _emits = true;
    _played = Now();
    _made = -1e-6;  // so that what is due at the very start comes
    _owed = 0;
    _lastPlace.reset();
}

void ParticleSystem::Stop(bool withChildren) {
    if (withChildren) ForAllBelow(Node(), [](ParticleSystem& system) { system.Stop(false); });
    CatchUp();
    _emits = false;
}

void ParticleSystem::Clear(bool withChildren) {
    if (withChildren) ForAllBelow(Node(), [](ParticleSystem& system) { system.Clear(false); });
    _particles.clear();
    _lastDeath = 0;
}

void ParticleSystem::Emit(int count) {
    while (count-- > 0) Add(Now(), Node().Position());
}

// Catching up may end a run or make particles, so it comes before the answer. _lastDeath tells
// whether some still live without looking through them.
bool ParticleSystem::IsPlaying() const {
    const_cast<ParticleSystem*>(this)->CatchUp();
    return _emits || Now() < _lastDeath;
}

int ParticleSystem::ParticleCount() const {
    const_cast<ParticleSystem*>(this)->Update();
    return int(_particles.size());
}

void ParticleSystem::OnEnabled() {
    Renderer::OnEnabled();
    Clear(false);
    _emits = false;
    if (PlayOnWake) Play(false);
}

void ParticleSystem::OnDisabled() {
    Renderer::OnDisabled();
    Clear(false);
    _emits = false;
}

// ---- birth and death ---------------------------------------------------------------------------------

void ParticleSystem::Update() {
    CatchUp();
    RemoveDead();
}

// Makes the particles that are due since the last time.
void ParticleSystem::CatchUp() {
    if (_made < 0) _start = _played + StartDelay;  // the delay may be written while it lasts
    // Negative during the delay and so below _made, which ends the call here.
    double now = Now() - _start;
    if (!_emits || now <= _made) return;
    Vector2 place(Node().DrawnMatrix()[3]);
    // If _made is 10, now is 100 and the longest life is 2, making starts at 98.
    double from = std::max(_made, now - LongestLife());  // the older ones are gone by now
    double to = Looping ? now : std::min(now, double(Duration));
    // Spreads births along the way the node has moved since the last call, so that a fast one
    // leaves no clumps. The divisor is above zero, as now is greater than _made here.
    auto placeAt = [&](double time) {
        return glm::mix(_lastPlace.value_or(place), place, float((time - _made) / (now - _made)));
    };

    if (to > from) {
        // Fractions are carried over: 1.6 newly due with 0.5 owed makes 2 and owes 0.1. What
        // exceeds MaxParticles is dropped, not owed.
        float due = _owed + float(to - from) * Rate * EmissionFactor;
        int count = int(std::min(due, float(MaxParticles)));
        _owed = due - std::floor(due);
        for (int i = 1; i <= count; ++i) {
            double time = from + (to - from) * i / count;
            Add(_start + time, placeAt(time));
        }
    }
    for (const Burst& burst : Bursts) {
        double round = std::max(double(Duration), 0.01);
        // Takes times after from, up to and including to, so a burst on the seam of two calls
        // comes once. With a duration of 2, a burst at 0.5, from 2 and to 5, rounds 1 and 2 are
        // due, at 2.5 and 4.5. A _made just below zero lets a burst at 0 come in round 0.
        double first = std::max(std::floor((from - burst.Time) / round) + 1, 0.0);
        double last = Looping ? std::floor((to - burst.Time) / round) : to >= burst.Time ? 0 : -1;
        for (double i = first; i <= last; ++i)
            for (int n = 0; n < burst.Count; ++n) Add(_start + burst.Time + i * round, placeAt(burst.Time + i * round));
    }
    // Changed last, because placeAt reads both.
    _made = now;
    _lastPlace = place;
    if (!Looping && now >= Duration) _emits = false;
}

void ParticleSystem::RemoveDead() {
    double now = Now();
    // One with a lifetime of zero goes as well, so Draw does not divide by it.
    std::erase_if(_particles, [now](const Particle& particle) { return now >= particle.Born + particle.Lifetime; });
}

void ParticleSystem::Add(double born, Vector2 place) {
    // Adding clears dead ones away just when room is needed. If it is still full, the new particle
    // is dropped.
    if (int(_particles.size()) >= MaxParticles) RemoveDead();
    if (int(_particles.size()) >= MaxParticles) return;
    _particles.reserve(size_t(MaxParticles));

    Particle particle;
    particle.Born = born;
    particle.Lifetime = Pick(StartLifetime) * LifetimeFactor;
    particle.Size = Vector2(Pick(StartSize));
    particle.Rotation = Pick(StartRotation);
    particle.Spin = Pick(Spin);
    particle.Tint = Mix(StartColor, StartColorTo, Pick({0, 1}));
    Send(particle);
    if (InWorld) {
        const Matrix& world = Node().WorldMatrix();
        Vector2 scale = Node().Scale();
        // The zeros leave out the node's position, which place brings in. Without InWorld, place
        // is unused and Draw applies the node's matrix.
        particle.Start = place + Vector2(world * Vector4(particle.Start, 0, 0));
        particle.Velocity = Vector2(world * Vector4(particle.Velocity, 0, 0));
        particle.Size *= scale;
        if (scale.x < 0) particle.Rotation = -particle.Rotation, particle.Spin = -particle.Spin;
    }
    _lastDeath = std::max(_lastDeath, born + particle.Lifetime);
    Widen(particle);
    _particles.push_back(particle);
}

void ParticleSystem::Send(Particle& particle) const {
    Vector2 way(0, 1);
    particle.Start = {0, 0};
    switch (EmitFrom) {
        case Shape::Point: way = Rotated(way, Pick({0, 360})); break;
        case Shape::Circle:
            way = Rotated(way, Pick({0, 360}));
            // The root spreads starts evenly over the disc: a quarter of them falls within half
            // the radius, which is a quarter of the area.
            particle.Start = way * ShapeSize.x * std::sqrt(Pick({0, 1}));
            break;
        case Shape::Edge: particle.Start.x = Pick({-0.5f, 0.5f}) * ShapeSize.x; break;
        case Shape::Cone: {
            // One share sets both place and tilt, so those starting furthest out lean most. With
            // ShapeSize (2, 30), a share of 0.5 starts at x = 1, turned by -15 degrees.
            float share = Pick({-1, 1});
            particle.Start.x = share * ShapeSize.x;
            way = Rotated(way, -share * ShapeSize.y);
            break;
        }
        case Shape::Box: particle.Start = Vector2(Pick({-0.5f, 0.5f}), Pick({-0.5f, 0.5f})) * ShapeSize; break;
    }
    particle.Velocity = way * Pick(StartSpeed);
}

// ---- the picture --------------------------------------------------------------------------------------

Vector2 ParticleSystem::Fall() const {
    Vector2 fall(0, -Gravity);
    return InWorld ? fall : Node().VectorToLocal(fall);
}

void ParticleSystem::Widen(const Particle& particle) {
    // Two areas take turns, so that the bounds can shrink again. With a longest life of 2, an area
    // begun at 10 takes births until 12; its last particles are gone by 14, after which Bounds
    // leaves it out.
    if (particle.Born >= _reach.Start + LongestLife()) {
        _reachBefore = _reach;
        _reach = {particle.Start, particle.Start, particle.Born};
    }
    // The full diagonal is twice what a turned picture needs, which leaves room for SizeOverLife
    // to double it.
    Vector2 reach = glm::abs(particle.Velocity) * Way(particle.Lifetime, Drag) +
                    glm::abs(Fall()) * FallenWay(particle.Lifetime, Drag) + glm::length(particle.Size);
    _reach.Min = glm::min(_reach.Min, particle.Start - reach);
    _reach.Max = glm::max(_reach.Max, particle.Start + reach);
}

Rect ParticleSystem::Bounds() const {
    // Also where particles can be that are due but were not made yet.
    float life = LongestLife();
    float way = std::max(StartSpeed.From, StartSpeed.To) * Way(life, Drag) + std::abs(Gravity) * FallenWay(life, Drag) +
                std::max(StartSize.From, StartSize.To) + std::max(ShapeSize.x, ShapeSize.y);
    Rect around = BoundsOf({Vector2(-way, -way), Vector2(2 * way, 2 * way)});
    Vector2 low = around.Min, high = around.Max();
    for (const Reach& reach : {_reach, _reachBefore}) {
        if (reach.Start + 2 * life < Now()) continue;
        Rect area{reach.Min, reach.Max - reach.Min};
        if (!InWorld) area = BoundsOf(area);
        low = glm::min(low, area.Min);
        high = glm::max(high, area.Max());
    }
    return {low, high - low};
}

void ParticleSystem::Draw(DrawList& list) {
    Update();
    if (_particles.empty()) return;
    static std::vector<Vertex> corners;  // kept for its room
    corners.clear();
    Rect picture = Sprite ? Sprite->Area : Rect{{0, 0}, {1, 1}};
    // The longer side becomes 1: a sprite of 200 by 100 gives (1, 0.5), so a particle's size is
    // that of its longer side.
    Vector2 shape = Sprite ? Sprite->Size / std::max(Sprite->Size.x, Sprite->Size.y) : Vector2(1, 1);
    Vector2 fall = Fall();
    double now = Now();
    for (const Particle& particle : _particles) {
        float age = float(now - particle.Born), share = age / particle.Lifetime;
        Vector2 place = particle.Start + particle.Velocity * Way(age, Drag) + fall * FallenWay(age, Drag);
        Vector2 half = shape * particle.Size * 0.5f * (SizeOverLife ? SizeOverLife->Evaluate(share) : 1.f);
        Color color = ColorOverLife ? particle.Tint * ColorOverLife->Evaluate(share) : particle.Tint;
        Vector2 right = Rotated({half.x, 0}, particle.Rotation + particle.Spin * age);
        Vector2 up = Rotated({0, half.y}, particle.Rotation + particle.Spin * age);
        for (Vector2 side : {Vector2(-1, -1), Vector2(-1, 1), Vector2(1, 1), Vector2(1, -1)})
            corners.push_back({Vector3(place + right * side.x + up * side.y, 0),
                               picture.Min + picture.Size * (side * 0.5f + 0.5f), color * Tint});
    }
    // With InWorld the places were already turned into world coordinates at birth.
    list.SetFrame(InWorld ? Matrix(1) : Node().DrawnMatrix());
    list.SetMaterial(Material);
    if (Sprite) list.SetTexture(Sprite->Texture);
    list.AddQuads(corners);
}

}  // namespace engine
