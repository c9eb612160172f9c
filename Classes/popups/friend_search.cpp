/*
 * Cancelling hands back the level and language the popup was opened with, and false for no search.
 */
#include "popups/friend_search.h"

friendSearchDetail::friendSearchDetail(const std::string& level, const std::string& language)
    : m_level(level), m_language(language)
{
    load("friend_search_detail.csd");
    setButton("Button_cancel", [this](engine::Widget*) {
        if (acceptTap())
            finish(m_level, m_language, false);
    });
    fadeIn();
}
