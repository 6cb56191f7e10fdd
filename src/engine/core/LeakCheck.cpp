// What the sanitizer's search for leaks must know of the system's libraries.
#if __has_feature(address_sanitizer)

// The one holds its settings until the end, where the search does not find them; the software renderer loses a
// texture that was written but never drawn.
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig\nleak:swrast_dri"; }

// The graphics driver stays loaded, or what its own variables hold would count as lost.
extern "C" int dlclose(void*) noexcept { return 0; }

#endif
