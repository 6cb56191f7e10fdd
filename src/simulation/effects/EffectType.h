#pragma once

// The kinds of timed effects; the ball keeps at most one of a kind.
enum class EffectType {
    None,
    Currency,
    GhostPowerup,
    Resistance,
    Magnet,
    ChangeLifetime,
    BlockSweatpackUse,
    Slow,
    Nitro,
    LifetimeRefill,
    Stun,
    Toxic,
    Fire,
    SweatNova,
    Frozen,
};
