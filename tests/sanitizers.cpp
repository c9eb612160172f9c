// Part of every test program: keeps reports about other people's memory out of the results.

#ifdef __SANITIZE_ADDRESS__

extern "C" {

// Graphics drivers stay loaded until the end, so that reports can tell whose memory it is.
int dlclose(void*)
{
    return 0;
}

// The search for leaks would crash in the own memory of a thread that is just ending.
const char* __lsan_default_options()
{
    return "use_tls=0";
}

const char* __lsan_default_suppressions()
{
    return "leak:libjvm\nleak:libcrypto\nleak:libglib\nleak:libfontconfig\nleak:libEGL\nleak:"
           "libgallium\nleak:_dri.so\n";
}
}

#endif
