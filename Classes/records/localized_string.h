#pragma once

#include <functional>
#include <map>
#include <string>

// The texts of the game by key ("ls" and five digits). What the player reads stands in the tables of both
// languages; the Japanese text that each caller brings along only serves where a table lacks the key.
class LocalizedString
{
public:
    // Reads the table when the language changes: 0 Japanese, 1 English, -1 the device's. Returns the
    // language.
    int initLocalizedString(int language);
    std::string localizedString(const char* key, std::string defaultText);

    static int getSelectLungType();          // 0 or 1
    static std::string selectMasterString(); // ending of master columns: "" or "_en"

private:
    void readLine(const std::string& line);

    static int m_language; // -1 until one is chosen
    std::map<std::string, std::string, std::less<>> m_texts;
};

extern LocalizedString gLocalizedString;

std::string localText(const char* key, const char* japanese); // in the player's language
std::string nameAndCount(const std::string& name, int count); // "Coins ×1,000"; Japanese has no space
bool inEnglish();                                             // else Japanese
const char* languageCode();                                   // of the service: "jp" or "en"
