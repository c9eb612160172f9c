/*
 * Defaults the records' destructors, and the constructor of Build_Object, out of line, where the
 * engine's animation, sprite and text headers are included.
 */
#include "records/build_object.h"
#include "records/effect_records.h"
#include "records/people_object.h"

#include "engine/animation.h"
#include "engine/sprite.h"
#include "engine/text.h"

// The records' operations stand with their features in Classes/town.

Build_Object::Build_Object() = default;
Build_Object::~Build_Object() = default;
People_Object::~People_Object() = default;
effect_Object::~effect_Object() = default;
item_effect_Object::~item_effect_Object() = default;
cloud_Object::~cloud_Object() = default;
