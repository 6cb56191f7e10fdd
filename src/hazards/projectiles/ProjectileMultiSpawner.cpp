/*
 * Spawns, readies and launches a whole fan through the steps that the base calls. The base's own
 * held projectile stays empty here, so its sequence finds nothing to launch; the volley leaves
 * when ToggleProjectileVisibility shows it with LaunchOnShow set. What has left or burst is sifted
 * out at each use of the list.
 */
#include "hazards/projectiles/ProjectileMultiSpawner.h"

#include "hazards/projectiles/Projectile.h"
#include "level/patterns/PatternObjectData.h"

COMPONENT(ProjectileMultiSpawner, ProjectileSpawner, MinProjectiles, MaxProjectiles, Spread)

static const std::string SpreadKey = "Spread";

void ProjectileMultiSpawner::InitializeSync(bool inPlayMode) {
    ProjectileSpawner::InitializeSync(inPlayMode);
    if (PatternObjectData) Spread = PatternObjectData->AdditionalData.Number(SpreadKey).value_or(Spread);
}

void ProjectileMultiSpawner::Save() {
    ProjectileSpawner::Save();
    PatternObjectData->AdditionalData.Set(SpreadKey, Spread);
}

void ProjectileMultiSpawner::Terminate() {
    ProjectileSpawner::Terminate();
    RecycleVolley();
}

// ---- the volley ----

const std::vector<Ref<Projectile>>& ProjectileMultiSpawner::Volley() {
    // A projectile that is no longer below this node may already serve another spawner, so it is
    // dropped before anything moves, hides or recycles it.
    std::erase_if(_projectiles, [&](const Ref<Projectile>& projectile) { return !Holds(projectile); });
    return _projectiles;
}

void ProjectileMultiSpawner::RecycleVolley() {
    for (Projectile* projectile : Volley()) PoolManager::Instance()->Recycle(projectile);
    _projectiles.clear();
}

void ProjectileMultiSpawner::SpawnProjectile() {
    RecycleVolley();
    int count = Random::RangeInclusive(MinProjectiles, MaxProjectiles);
    // Half the fan lies to either side of the node's rotation: 3 projectiles with Spread 20 at
    // rotation 0 start at -20 and go on to 0 and 20.
    float firstAngle = Node().Rotation() - Spread * float(count - 1) / 2;
    for (int i = 0; i < count; ++i) {
        float angle = firstAngle + Spread * float(i);
        Projectile* projectile = PoolManager::Instance()->Create(ProjectileTemplate, Node().Position(), angle, &Node());
        projectile->Direction = projectile->Node().Up();
        _projectiles.push_back(projectile);
    }
    ToggleProjectileVisibility(false);
}

bool ProjectileMultiSpawner::ReadyProjectile() {
    for (Projectile* projectile : Volley()) {
        SceneObject& node = projectile->Node();
        node.SetLocalPosition(node.LocalPosition() + Vector2(0, StartHeightOffset));
    }
    return true;
}

void ProjectileMultiSpawner::ToggleProjectileVisibility(bool show) {
    // On show the base may launch first, which empties the volley and leaves the loop below
    // nothing to do.
    ProjectileSpawner::ToggleProjectileVisibility(show);
    if (HideProjectileForSeconds <= 0) return;
    for (Projectile* projectile : Volley()) projectile->Node().SetActive(show);
}

void ProjectileMultiSpawner::LaunchProjectile() {
    for (Projectile* projectile : Volley()) ProjectileSpawner::LaunchProjectile(*projectile);
    _projectiles.clear();
}
