// What the sanitizer's search for leaks must know of the system's libraries.
#if __has_feature(address_sanitizer)

// It holds its settings until the end, where the search does not find them.
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig"; }

// The graphics driver stays loaded, or what its own variables hold would count as lost.
extern "C" int dlclose(void*) { return 0; }

#endif
