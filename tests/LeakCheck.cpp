// The libraries that draw keep a few bytes until the end and find them through their own variables. When they are
// unloaded before that, the leak check takes the bytes for lost; so they stay.
extern "C" int dlclose(void*) {
    return 0;
}
