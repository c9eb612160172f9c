#pragma once

#include "engine/node.h"

#include <string>

// The modal dialog of the game: made by kind, given its values, built, then added to its scene.
class gameDialog : public engine::Layer
{
public:
    static engine::Ref<gameDialog> create(int kind, const std::string& title, const std::string& message,
                                          const std::string& extra);

    void buildObjectID(int id) { m_buildObjectID = id; }
    void setDialog();

    int m_type = 0; // DialogKind
    std::string m_title;
    std::string m_message;
    std::string m_extra;
    int m_buildObjectID = 0;  // object id, or the error code
    int m_menuQueueError = 0; // 1 = raised for a window's request: it can't be sent again
};
