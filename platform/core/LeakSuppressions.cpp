// For builds with the address sanitizer.

#if defined(__has_feature)
#if __has_feature(address_sanitizer)

// The media library keeps some memory that it takes once.
extern "C" const char* __lsan_default_suppressions() { return "leak:libSDL2\n"; }

#endif
#endif
