#pragma once

#include "widgets/window.h"

#include <string>

// The conditions of a search for players: level "near" or "*", language "*", "jp" or "en". pop_end gets both
// also when the player cancels; ok tells whether to search.
class friendSearchDetail : public gamePopup<std::string, std::string, bool>
{
public:
    friendSearchDetail(const std::string& level, const std::string& language);
    static engine::Ref<friendSearchDetail> create(const auto&... arguments)
    {
        return engine::make<friendSearchDetail>(arguments...);
    }

private:
    std::string m_level, m_language;
};
