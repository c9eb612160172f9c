// Part of every test program: keeps reports about other people's memory out of the results.

#ifdef __SANITIZE_ADDRESS__

extern "C" {

// Graphics drivers stay loaded until the end, so that reports can tell whose memory it is.
int dlclose(void*)
{
    return 0;
}

const char* __lsan_default_suppressions()
{
    return "leak:libjvm\nleak:libfontconfig\nleak:libEGL\nleak:libgallium\nleak:_dri.so\n";
}
}

#endif
