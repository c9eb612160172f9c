#include "shell/login.h"

engine::Ref<engine::Scene> gameLogin::createScene()
{
    return engine::Scene::with(engine::make<gameLogin>());
}
