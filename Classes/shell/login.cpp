/*
 * Remembers the latest title layer for sharedLoginScene; a layer's destructor clears the pointer
 * only if it still points to that layer.
 */
#include "shell/login.h"

namespace {
gameLogin* title = nullptr;
}

gameLogin::gameLogin()
{
    title = this;
}

gameLogin::~gameLogin()
{
    if (title == this) {
        title = nullptr;
    }
}

gameLogin* gameLogin::sharedLoginScene()
{
    return title;
}

engine::Ref<engine::Scene> gameLogin::createScene()
{
    return engine::Scene::with(engine::make<gameLogin>());
}
