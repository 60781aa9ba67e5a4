// Linked into the test programs that look for leaks. The graphics driver is unloaded with its window, and memory that
// its own variables still point to would then look lost.
extern "C" int dlclose(void*) {
    return 0;
}
