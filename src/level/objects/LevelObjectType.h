#pragma once

// The kinds of placed objects; damage and lifetime changes name their source with it.
enum class LevelObjectType {
    Obstacle,
    Deco,
    Grass,
    Powerup,
    BBQ,
    Boulder,
    BreakableBarrier,
    BreakablePeople,
    Bumper,
    DamagingSurface,
    Explosion,
    FallingSpike,
    FlyingEnemy,
    Projectile,
    ProjectileSpawner,
    SlowCloud,
    StickySurface,
    Trampoline,
    WaterPool,
    Wind,
    Other,
    None,
};
