#pragma once

// Counts what is collected in a run.
class CurrencyManager {
public:
    static CurrencyManager* Instance() { return nullptr; }

    float TimeOrbsValue = 1;  // of each
};
