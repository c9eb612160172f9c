#include "menus/profile.h"

gameProfile* gameProfile::sharedGameProfile()
{
    return nullptr;
}

void gameProfile::setAndroidEditImage(const std::string&) {}
