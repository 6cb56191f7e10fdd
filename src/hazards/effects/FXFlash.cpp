/*
 * Counts frames instead of watching particles or a flipbook, and then gives itself back to the
 * pool.
 */
#include "hazards/effects/FXFlash.h"

COMPONENT(FXFlash, FXBase, DurationFrames)

void FXFlash::Initialize() {
    FXBase::Initialize();
    _frames = 0;
}

void FXFlash::OnFrame() {
    // With DurationFrames at 3 the fourth call recycles it. FXBase::OnFrame is not called, so
    // Target is not followed.
    if (++_frames > DurationFrames) PoolManager::Instance()->Recycle(this);
}
