#pragma once
#include "hazards/projectiles/ProjectileSpawner.h"

// Fires a fan of projectiles. The volley leaves when it is shown, so its template hides it for a while
// and launches on show.
class ProjectileMultiSpawner : public ProjectileSpawner {
public:
    int MinProjectiles = 3, MaxProjectiles = 3;
    float Spread = 20;  // degrees between neighbours

    void InitializeSync(bool inPlayMode) override;
    void Save() override;
    void Terminate() override;

protected:
    void SpawnProjectile() override;
    void ToggleProjectileVisibility(bool show) override;
    bool ReadyProjectile() override;
    void LaunchProjectile() override;

private:
    const std::vector<Ref<Projectile>>& Volley();  // those that it still holds
    void RecycleVolley();

    std::vector<Ref<Projectile>> _projectiles;
};
