// Graphics drivers stay loaded until the end, so that leak reports can tell whose memory it is.
#ifdef __SANITIZE_ADDRESS__
extern "C" int dlclose(void*)
{
    return 0;
}
#endif
