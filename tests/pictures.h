#pragma once

#include <cstdlib>

// For looking at what the tests see: TEST_PICTURES=folder, and part of a name in TEST_PICTURES_ONLY.
inline const char* const kPictures = std::getenv("TEST_PICTURES");
inline const char* const kPicturesOnly = std::getenv("TEST_PICTURES_ONLY");
