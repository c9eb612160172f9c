/*
 * Loads the key and text pairs of one language and answers look-ups from them. A look-up that
 * finds no texts first has the table of the device's language read; choosing another language
 * replaces the table and switches the layouts along with it. The language is static and so the
 * same for everyone, while the texts belong to the instance, here gLocalizedString.
 */
#include "records/localized_string.h"

#include "engine/files.h"
#include "engine/layout.h"
#include "engine/platform.h"
#include "records/text.h"

#include <sstream>

int LocalizedString::m_language = -1;
LocalizedString gLocalizedString;

int LocalizedString::initLocalizedString(int language)
{
    if (language == -1) {
        // Any device language other than Japanese gets English.
        language = engine::platform().language == "ja" ? 0 : 1;
    }
    if (language == m_language) {
        return m_language;
    }
    m_language = language;
    m_texts.clear();
    engine::setLayoutLanguage(language == 0 ? "ja" : "en");

    const std::string folder = language == 0 ? "ja.lproj" : "en.lproj";
    // A file that cannot be read counts as empty text: the table stays empty, and the callers' own
    // texts serve.
    std::istringstream lines(engine::files().read(folder + "/Localizable.strings").value_or(""));
    for (std::string line; std::getline(lines, line);) {
        readLine(line);
    }
    return m_language;
}

// One entry: "key" = "text";
void LocalizedString::readLine(const std::string& line)
{
    const auto equals = line.find('=');
    if (equals == std::string::npos) {
        return;
    }
    // The character in front of the sign belongs to neither side.
    const std::string key = line.substr(0, equals ? equals - 1 : std::string::npos);
    // For "ls00001" = "Yes"; first lands on the Y and last on the s, which leaves Yes.
    const auto first = line.find_first_not_of(" \"", equals + 1);
    const auto last = line.find_last_not_of(" \";\r");
    // With "" as the text, first finds the semicolon and last the equals sign in front of it.
    // Without this check the length would wrap round and the semicolon would become the text.
    const bool empty = first == std::string::npos || last < first;
    // If a key occurs twice, emplace keeps the earlier entry.
    m_texts.emplace(trim(key, " \""), empty ? "" : line.substr(first, last - first + 1));
}

std::string LocalizedString::localizedString(const char* key, std::string defaultText)
{
    if (m_texts.empty() && initLocalizedString(-1) == 0) {
        return defaultText;
    }
    const auto found = m_texts.find(key);
    // The table stores a line break as a backslash and an n; it becomes a real one here, at each
    // look-up.
    return found == m_texts.end() ? defaultText : Replace(found->second, "\\n", "\n");
}

int LocalizedString::getSelectLungType()
{
    // Until a language is chosen, Japanese is assumed.
    return m_language == -1 ? 0 : m_language;
}

std::string LocalizedString::selectMasterString()
{
    return getSelectLungType() == 0 ? "" : "_en";
}

std::string localText(const char* key, const char* japanese)
{
    return gLocalizedString.localizedString(key, japanese);
}

std::string nameAndCount(const std::string& name, int count)
{
    // An empty name gets no space, so that the sign stands first.
    return name + (inEnglish() && !name.empty() ? " " : "") + localText("ls00072", "×") + formatNumber(count);
}

bool inEnglish()
{
    return LocalizedString::getSelectLungType() != 0;
}

const char* languageCode()
{
    // The service's code for Japanese differs from the "ja" of the folders and layouts, so the two
    // must not be mixed.
    return inEnglish() ? "en" : "jp";
}
