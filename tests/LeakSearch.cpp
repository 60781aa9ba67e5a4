// Linked into the test programs that look for leaks.

// The graphics driver is unloaded with its window, and memory that its own variables still point to would then look
// lost.
extern "C" int dlclose(void*) {
    return 0;
}

// The sanitizer guesses where the modules' variables of each thread lie. With the driver's it guesses wrong now and
// then, and its search for leaks crashes.
extern "C" const char* __asan_default_options() {
    return "intercept_tls_get_addr=0";
}
