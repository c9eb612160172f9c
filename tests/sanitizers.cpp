// Part of every test program: keeps reports about other people's memory out of the results.

#ifdef __SANITIZE_ADDRESS__

extern "C" {

// Graphics drivers stay loaded until the end, so that reports can tell whose memory it is.
int dlclose(void*)
{
    return 0;
}

// Otherwise the search for leaks now and then crashes in what it has noted of a thread that ends just then.
// Weak: the test with a Java VM has its own.
[[gnu::weak]] const char* __asan_default_options()
{
    return "intercept_tls_get_addr=0";
}

const char* __lsan_default_suppressions()
{
    return "leak:libjvm\nleak:libfontconfig\nleak:libEGL\nleak:libgallium\nleak:_dri.so\n";
}
}

#endif
