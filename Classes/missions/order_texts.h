#pragma once

namespace engine {
class Node;
}

// Texts that several pages about orders share.
void fillOrderGuide(engine::Node& page);             // how orders work
void setOrderTime(engine::Node& page, int event_id); // that the event has left
void setOrderLabel(engine::Node& page, const char* name, const char* key, const char* japanese);
