/*
 * Ending an object ends its timers first, then its marker, which stays behind if a Weak still has
 * to read it.
 */
#include "engine/object.h"

#include "engine/timers.h"

namespace engine {

Object::~Object()
{
    if (m_hasTimers) {
        unscheduleAll(this);
    }
    if (m_life) {
        m_life->alive = false;
        if (m_life->watchers == 0) {
            delete m_life;
        }
    }
}

Object::Life* Object::life()
{
    if (!m_life) {
        m_life = new Life;
    }
    return m_life;
}

} // namespace engine
