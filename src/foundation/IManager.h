#pragma once

// A manager that is set up during the start of the game, which waits until all of them are ready.
class IManager {
public:
    virtual ~IManager() = default;
    virtual void Init() = 0;
    virtual bool IsInitialized() const = 0;  // may come later, for instance with a reply of the backend
};
