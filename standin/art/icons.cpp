/*
 * Draws small named pictures from a table of text layers, scaled from a box of 100 by 100 to the
 * wanted square. icon() looks up the name, places the box on the canvas and takes the layers from
 * first to last, splitting each into width, colour and path. colourOf() turns the colour word into
 * a value, and the canvas then gets the path as a line or a filled shape. The table is only read
 * once built; the canvas's outline setting is changed along the way and put back at the end.
 */
#include "icons.h"

#include <charconv>
#include <initializer_list>
#include <map>
#include <stdexcept>

namespace art {

namespace {

// Each layer: colour, an optional line width ("~7": a line in place of a filled shape), and the path in a box
// of 100 × 100. The colour "@" is the caller's tint, "@+" and "@-" the tint lighter and darker.
using Layers = std::vector<const char*>;

// Layers are painted in the order listed, so the background comes first: in "coin" the dark disc,
// the lighter disc, then the line on top. Neighbouring literals without a comma are joined into
// one layer, which is how long paths are wrapped: the break needs its own space, as in "54 " "66
// L40 66", and a comma lost between two layers would merge them. Keys must be unique, as the map
// keeps just one of two equal keys and reports no error.
const std::map<std::string_view, Layers> kIcons = {
    // money and measures
    {"coin",
     {"f0b429 O50 50 42 42", "ffdc6b O50 50 31 31",
      "~8 c98613 M40 34 L40 66 M40 34 L54 34 Q64 34 64 42 Q64 50 54 50 L40 50 M54 50 Q66 50 66 58 Q66 66 54 "
      "66 L40 66"}},
    {"coins",
     {"e0a01f O36 66 28 20", "ffd65c O36 58 28 20", "e0a01f O66 54 26 18", "ffd65c O66 46 26 18",
      "e0a01f O46 34 26 18", "ffdf7d O46 27 26 18"}},
    {"crystal",
     {"@ M50 6 L82 34 L50 94 L18 34 Z", "@+ M50 6 L62 34 L50 94 L38 34 Z", "@+ M50 6 L82 34 L18 34 Z",
      "~5 ffffff M30 30 L42 18"}},
    {"shard",
     {"@ M34 12 L66 20 L80 60 L52 90 L22 66 Z", "@+ M34 12 L50 46 L22 66 Z", "@- M50 46 L80 60 L52 90 Z",
      "~5 ffffff M34 26 L40 40"}},
    {"stamina",
     {"e8574f M50 88 C8 60 6 20 32 16 Q46 16 50 30 Q54 16 68 16 C94 20 92 60 50 88 Z",
      "~7 ffd9d2 M26 42 Q26 28 36 27", "ffe16b M54 30 L36 56 L49 56 L44 76 L64 48 L51 48 Z"}},
    {"bolt", {"ffd23e M58 6 L20 56 L46 56 L38 94 L80 40 L54 40 Z", "~5 fff3b8 M52 22 L34 47"}},
    {"people",
     {"6fb1e0 M12 84 Q12 54 34 54 Q56 54 56 84 Z", "ffd9b3 O34 38 16 16",
      "f08a5d M40 92 Q40 58 64 58 Q88 58 88 92 Z", "ffd9b3 O64 40 18 18"}},
    {"clock", {"e9eef5 O50 50 42 42", "ffffff O50 50 32 32", "~7 5a6f8c M50 28 L50 50 L66 60"}},
    {"size", {"a8d46f M50 22 L92 50 L50 78 L8 50 Z", "~6 ffffff M29 36 L71 64 M71 36 L29 64"}},
    {"point",
     {"7ec8a0 O50 50 42 42",
      "~9 ffffff M30 52 Q34 30 54 32 M70 48 Q66 70 46 68 M46 24 L56 33 L46 42 M54 58 L44 67 L54 76"}},
    {"medal",
     {"e8574f M30 6 L46 6 L56 46 L42 46 Z", "5b9bd5 M70 6 L54 6 L44 46 L58 46 Z", "@ O50 64 28 28",
      "@+ O50 64 18 18", "~6 ffffff M43 64 L49 71 L59 57"}},
    {"medal to win",
     {"@ M30 6 L46 6 L56 46 L42 46 Z", "@ M70 6 L54 6 L44 46 L58 46 Z", "@ O50 64 28 28", "@+ O50 64 18 18"}},
    {"heart",
     {"f2709a M50 86 C6 56 8 18 32 16 Q46 16 50 30 Q54 16 68 16 C92 18 94 56 50 86 Z",
      "~7 ffd5e3 M26 42 Q26 28 36 27"}},
    {"star",
     {"@ M50 6 L62 36 L94 38 L69 58 L78 90 L50 72 L22 90 L31 58 L6 38 L38 36 Z", "~5 ffffff M42 40 L48 24"}},
    {"mail", {"ffffff R8 22 84 58 8", "dbe8f5 M10 26 L50 56 L90 26 Z"}},
    {"talk",
     {"ffffff M50 14 C92 14 96 66 54 70 L30 90 L34 68 C2 58 8 14 50 14 Z",
      "~7 6fb1e0 M30 36 L70 36 M30 50 L58 50"}},
    {"web",
     {"8fd0ef O50 50 40 40",
      "~5 ffffff M10 50 L90 50 M50 10 L50 90 M50 10 Q20 50 50 90 M50 10 Q80 50 50 90"}},
    {"bird",
     {"6cc4f0 M10 62 Q30 62 36 50 Q12 40 14 20 Q34 40 52 38 Q54 18 72 20 Q82 22 84 32 L94 34 L84 44 Q82 82 "
      "46 82 Q26 82 10 62 Z",
      "~7 5a3a28 M72 31 L72 32"}},
    {"question",
     {"6fb1e0 O50 50 42 42",
      "~11 ffffff M36 38 Q38 24 52 25 Q66 27 64 40 Q62 48 50 54 L50 60 M50 75 L50 76"}},
    {"alert", {"f05a4f O50 50 42 42", "~13 ffffff M50 24 L50 54 M50 74 L50 75"}},
    // menu
    {"menu", {"ffffff R14 18 72 16 8", "ffffff R14 42 72 16 8", "ffffff R14 66 72 16 8"}},
    {"hammer",
     {"c98a4b M42 40 L56 46 L36 94 L22 88 Z", "9fb4c8 M24 22 L40 10 L82 28 L84 50 L74 54 L62 42 L34 34 Z",
      "~5 e9f1f8 M38 18 L72 32"}},
    {"crate",
     {"d99a55 R12 24 76 62 6", "f0bd7a R12 24 76 18 6", "b97a3a R42 18 16 34 3", "~5 b97a3a M18 60 L82 60"}},
    {"ruler",
     {"8ec9e8 M14 70 L30 86 L86 30 L70 14 Z", "~5 ffffff M30 62 L38 70 M42 50 L50 58 M54 38 L62 46",
      "f7b64a M62 62 L76 58 L92 88 L84 94 Z"}},
    {"island",
     {"6cc4f0 O50 74 44 18", "ffe09a O50 68 32 14", "a8703c M46 66 Q50 44 56 28 L62 30 Q56 48 56 66 Z",
      "6cba52 M58 30 Q36 4 18 30 Q40 22 58 30 Z", "7fd062 M58 30 Q78 4 92 34 Q74 22 58 30 Z",
      "5aa944 M58 30 Q48 34 44 54 Q64 44 58 30 Z"}},
    {"gear",
     {"b4c2d0 M42 6 L58 6 L60 20 L72 26 L84 18 L94 32 L84 42 L84 58 L94 68 L84 82 L72 74 L60 80 L58 94 L42 "
      "94 L40 80 L28 74 L16 82 L6 68 L16 58 L16 42 L6 32 L16 18 L28 26 L40 20 Z",
      "f6f9fc O50 50 17 17"}},
    {"crown",
     {"ffcf45 M12 76 L8 26 L32 48 L50 14 L68 48 L92 26 L88 76 Z", "f0a92a R12 72 76 14 5",
      "e8574f O50 62 7 7", "6fb1e0 O28 64 5 5", "6fb1e0 O72 64 5 5"}},
    {"capsule",
     {"e8574f R22 44 56 48 8", "dff1fb O50 34 32 30", "ffd23e O38 40 10 10", "7fd062 O56 44 10 10",
      "f2709a O52 24 9 9", "ffffff R38 62 24 18 5", "~7 8a5a30 M50 66 L50 76"}},
    {"megaphone",
     {"ffffff M16 42 L40 38 L78 14 L78 80 L40 60 L16 58 Z", "f08a5d R10 38 18 24 6",
      "~7 f7b64a M88 32 L94 26 M90 48 L98 48 M88 62 L94 68", "f08a5d M34 60 L48 64 L50 88 L38 88 Z"}},
    {"gift",
     {"f2709a R14 42 72 46 5", "ff93b5 R8 28 84 20 5", "ffe16b R42 28 16 60 0",
      "ffe16b M50 28 Q22 26 26 12 Q42 4 50 28 Z", "ffe16b M50 28 Q78 26 74 12 Q58 4 50 28 Z"}},
    {"friends",
     {"f08a5d M6 88 Q6 58 32 58 Q56 58 56 88 Z", "ffe0bf O32 40 19 19",
      "8a5a30 M13 38 Q14 18 32 18 Q50 18 51 38 Q42 30 32 32 Q20 30 13 38 Z",
      "6cba52 M44 88 Q44 58 68 58 Q94 58 94 88 Z", "ffe0bf O68 40 19 19",
      "d99a32 M49 40 Q50 18 68 18 Q86 18 87 44 Q78 28 66 30 Q56 30 49 40 Z"}},
    {"trophy",
     {"~8 e0a01f M26 24 Q6 24 12 42 Q18 56 34 54 M74 24 Q94 24 88 42 Q82 56 66 54",
      "ffcf45 M24 10 L76 10 Q78 58 50 64 Q22 58 24 10 Z", "ffcf45 R44 60 12 16 0", "b97a3a R28 76 44 14 4",
      "~6 fff3b8 M36 20 Q36 38 42 46"}},
    {"board",
     {"c98a4b R8 14 84 66 6", "ffffff R18 24 30 22 2", "fff0a0 R54 24 28 28 2", "bfe5ff R18 52 30 18 2",
      "ffc6d6 R54 58 28 12 2"}},
    {"clipboard",
     {"c98a4b R18 14 64 78 7", "ffffff R26 26 48 58 3", "b4c2d0 R36 6 28 18 6",
      "~6 6cba52 M32 42 L38 48 L46 36 M32 64 L38 70 L46 58", "~6 b4c2d0 M54 44 L68 44 M54 66 L68 66"}},
    {"flag",
     {"8a5a30 R20 8 8 86 4", "@ M28 12 Q48 2 62 14 Q76 24 92 14 L92 54 Q76 64 62 54 Q48 44 28 54 Z",
      "ffffff M60 22 L64 31 L73 31 L66 37 L69 46 L60 40 L51 46 L54 37 L47 31 L56 31 Z"}},
    {"imp",
     {"7b5ea8 M22 34 L10 6 L38 20 Z", "7b5ea8 M78 34 L90 6 L62 20 Z", "9b7bc8 O50 54 38 36",
      "ffffff O36 48 10 11", "ffffff O64 48 10 11", "~9 3a2433 M38 50 L38 51 M62 50 L62 51",
      "ffffff M28 66 Q50 88 72 66 Q50 74 28 66 Z"}},
    {"order",
     {"f0bd7a R10 44 38 36 4", "d99a55 R52 44 38 36 4", "ffd9a3 R30 10 40 36 4",
      "~6 8a5a30 M42 24 L50 32 L60 18"}},
    {"grid", {"ffffff M50 16 L94 50 L50 84 L6 50 Z", "~6 6fb1e0 M28 33 L72 67 M72 33 L28 67"}},
    {"tick", {"~18 ffffff M18 52 L42 76 L84 26"}},
    {"cross", {"~17 ffffff M24 24 L76 76 M76 24 L24 76"}},
    {"hand",
     {"ffe0bf M30 92 Q12 66 10 50 Q18 44 28 58 L28 24 Q34 14 40 24 L42 46 L44 14 Q50 6 56 14 L56 46 L60 20 "
      "Q66 12 72 22 L70 50 L76 36 Q84 30 86 40 Q86 74 70 92 Z"}},
    {"lens",
     {"~12 8a5a30 M62 62 L88 88", "8a9fb4 O42 42 32 32", "dff1fb O42 42 23 23",
      "~6 ffffff M28 40 Q30 28 42 27"}},
    {"puzzle",
     {"7fd062 M12 30 L36 30 Q30 10 46 10 Q62 10 56 30 L80 30 L80 52 Q96 46 96 62 Q96 76 80 70 L80 90 L12 90 "
      "Z"}},
    {"turn",
     {"~12 ffffff M24 60 Q16 26 50 22 Q66 22 74 32 M76 42 Q82 76 50 80 Q34 80 26 70",
      "ffffff M82 16 L84 44 L58 36 Z", "ffffff M18 86 L16 58 L42 66 Z"}},
    {"trash",
     {"b4c2d0 M20 32 L80 32 L74 92 L26 92 Z", "d5dfe8 R12 20 76 14 6", "d5dfe8 R38 10 24 12 5",
      "~6 8a9fb4 M38 44 L40 80 M50 44 L50 80 M62 44 L60 80"}},
    {"plus", {"~18 ffffff M50 20 L50 80 M20 50 L80 50"}},
    {"purse",
     {"c98a4b M34 30 L66 30 Q96 62 84 84 Q50 96 16 84 Q4 62 34 30 Z",
      "e8b06a M30 12 Q50 22 70 12 L64 30 L36 30 Z", "ffd65c O50 62 18 18", "~6 c98613 M50 53 L50 71"}},
    {"store",
     {"d99a55 R12 46 76 44 6", "b97a3a M12 46 L22 32 L78 32 L88 46 Z",
      "6cba52 M42 6 L58 6 L58 38 L72 38 L50 62 L28 38 L42 38 Z"}},
    {"palette",
     {"f0d2a8 M50 12 C102 8 104 76 70 72 Q56 70 62 84 Q58 96 40 90 C-8 78 0 16 50 12 Z", "e8574f O30 36 9 9",
      "ffd23e O54 27 9 9", "6cba52 O76 42 9 9", "6fb1e0 O26 62 9 9"}},
    {"paint",
     {"@ M50 8 Q86 50 82 66 Q76 92 50 92 Q24 92 18 66 Q14 50 50 8 Z", "~7 ffffff M32 62 Q34 74 44 78"}},
    {"home",
     {"fff2dc R22 46 56 44 4", "f08a5d M6 52 L50 12 L94 52 L84 62 L50 32 L16 62 Z", "c98a4b R42 60 16 30 3"}},
    {"stop", {"f05a4f O50 50 42 42", "ffffff R24 42 52 16 4"}},
    {"share",
     {"~9 ffffff M28 50 L70 24 M28 50 L70 76", "7fd062 O26 50 16 16", "6fb1e0 O74 24 15 15",
      "f7b64a O74 76 15 15"}},
    {"good",
     {"ffe0bf M32 46 L48 14 Q62 8 62 24 L58 40 L84 40 Q94 46 88 56 Q92 64 84 70 Q86 80 76 84 L36 86 Z",
      "6fb1e0 R10 44 24 44 5"}},
    {"lamp", {"ffe16b O50 40 30 30", "b4c2d0 R38 68 24 22 6", "~5 ffffff M34 38 Q36 26 46 23"}},
    {"lock",
     {"~11 b4c2d0 M32 48 L32 32 Q32 12 50 12 Q68 12 68 32 L68 48", "f7b64a R18 44 64 46 9",
      "~9 8a5a30 M50 60 L50 74"}},
    {"arrow", {"@ M10 34 L52 34 L52 12 L92 50 L52 88 L52 66 L10 66 Z", "~6 ffffff M20 42 L56 42"}},
    {"camera",
     {"7d8fa3 R8 28 84 56 10", "7d8fa3 R34 16 32 18 6", "dff1fb O50 56 20 20", "5b9bd5 O50 56 12 12"}},
    {"ticket",
     {"@ M8 26 L92 26 L92 42 Q82 50 92 58 L92 74 L8 74 L8 58 Q18 50 8 42 Z", "@+ R26 34 48 32 3",
      "ffffff M50 36 L54 46 L64 46 L56 52 L59 62 L50 56 L41 62 L44 52 L36 46 L46 46 Z"}},
    {"potion",
     {"dff1fb M38 10 L62 10 L62 36 Q86 52 80 76 Q74 92 50 92 Q26 92 20 76 Q14 52 38 36 Z",
      "@ M20 62 Q36 54 50 62 Q66 70 81 62 Q84 92 50 92 Q16 92 20 62 Z", "b97a3a R35 4 30 12 4",
      "~6 ffffff M32 52 Q28 58 28 66"}},
    {"broom",
     {"c98a4b M60 6 L70 12 L50 52 L38 46 Z", "ffd65c M34 44 L56 56 L50 94 Q26 92 10 72 Z",
      "~5 d99a32 M38 58 L24 78 M46 62 L38 88"}},
    {"wrench", {"b4c2d0 M66 8 Q48 12 48 34 L12 72 Q10 90 28 88 L66 52 Q88 54 92 34 L76 44 L60 38 L56 22 Z"}},
    {"stamp", {"~8 e8574f O50 50 40 40", "~9 e8574f M30 52 L45 66 L72 34"}},
    {"calendar",
     {"ffffff R12 18 76 72 8", "e8574f R12 18 76 22 8", "b4c2d0 R28 8 8 20 4", "b4c2d0 R64 8 8 20 4",
      "~7 8a9fb4 M28 54 L34 54 M48 54 L54 54 M68 54 L74 54 M28 72 L34 72 M48 72 L54 72"}},
    {"kite",
     {"~6 8a5a30 M50 66 Q40 80 52 96", "@ M50 4 L90 36 L50 70 L10 36 Z", "ffd65c M50 4 L50 70 L10 36 Z",
      "~5 ffffff M50 4 L50 70 M10 36 L90 36"}},
    {"drum",
     {"@ M10 30 L90 30 L82 76 Q50 90 18 76 Z", "ffffff O50 30 40 16",
      "~6 ffd65c M16 46 L32 80 L50 50 L68 80 "
      "L84 46",
      "~8 b97a3a M40 28 L14 4 M60 28 L86 4"}},
    // kinds of building
    {"house",
     {"fff2dc R20 46 60 44 3", "e8754f M50 10 L94 50 L6 50 Z", "c98a4b R42 62 16 28 2",
      "8fd0ef R26 58 12 12 1", "8fd0ef R62 58 12 12 1"}},
    {"shop",
     {"fff2dc R14 40 72 50 3", "e8574f M10 18 L26 18 L24 46 Q14 54 6 44 Z",
      "ffffff M26 18 L42 18 L42 46 Q32 54 24 46 Z", "e8574f M42 18 L58 18 L60 46 Q50 54 42 46 Z",
      "ffffff M58 18 L74 18 L76 46 Q68 54 60 46 Z", "e8574f M74 18 L90 18 L94 44 Q86 54 76 46 Z",
      "8fd0ef R22 58 30 20 2", "c98a4b R60 58 18 32 2"}},
    {"factory",
     {"d5dfe8 M8 90 L8 50 L34 36 L34 50 L60 36 L60 50 L92 34 L92 90 Z", "f08a5d R68 8 14 40 2",
      "~7 ffffff M78 6 Q90 2 94 8", "ffe16b R18 62 14 12 1", "ffe16b R42 62 14 12 1",
      "ffe16b R66 62 14 12 1"}},
    {"public",
     {"fff6e3 R14 42 72 42 0", "6fb1e0 M50 8 L94 42 L6 42 Z", "d5dfe8 R8 82 84 10 2", "d5dfe8 R22 46 10 36 0",
      "d5dfe8 R45 46 10 36 0", "d5dfe8 R68 46 10 36 0"}},
    {"tree", {"a8703c R43 62 14 32 3", "6cba52 O50 42 36 34", "8fdb6c O40 32 18 15"}},
    {"road", {"a9adb8 M50 20 L96 50 L50 80 L4 50 Z", "~6 ffffff M27 35 L36 41 M45 47 L55 53 M64 59 L73 65"}},
    {"power",
     {"d5dfe8 M46 44 L54 44 L60 94 L40 94 Z", "ffffff M50 42 L44 6 Q56 4 56 14 Z",
      "ffffff M50 42 L84 60 Q80 72 70 68 Z", "ffffff M50 42 L18 62 Q12 50 22 46 Z", "f08a5d O50 42 7 7"}},
    {"castle",
     {"ffe0ea R16 44 68 46 0", "f2709a M8 46 L23 12 L38 46 Z", "f2709a M62 46 L77 12 L92 46 Z",
      "ffe0ea R38 34 24 30 0", "7b5ea8 M34 36 L50 6 L66 36 Z", "b97a3a M40 90 L40 72 Q50 60 60 72 L60 90 Z"}},
    {"parts",
     {"b4c2d0 R14 74 72 16 4", "d5dfe8 R28 44 44 32 3", "ffcf45 O50 28 18 18",
      "~6 ffffff M42 26 Q44 18 50 17"}},
    {"picture",
     {"c98a4b R8 16 84 68 5", "8fd0ef R16 24 68 52 0",
      "6cba52 M16 76 L16 58 Q36 42 54 58 Q70 48 84 60 L84 76 Z", "ffe16b O68 36 8 8"}},
    {"bag",
     {"f7b64a M20 36 L80 36 L88 90 L12 90 Z", "~8 b97a3a M34 44 L34 26 Q34 10 50 10 Q66 10 66 26 L66 44"}},
    // goods
    {"wheat",
     {"~7 d99a32 M50 94 Q48 60 52 30", "ffd65c O51 20 8 13", "ffd65c O36 38 8 12", "ffd65c O66 36 8 12",
      "ffd65c O34 58 8 12", "ffd65c O67 56 8 12"}},
    {"bread",
     {"e0a050 M10 56 Q6 24 50 24 Q94 24 90 56 L84 80 L16 80 Z",
      "~7 ffd9a3 M30 36 L38 50 M48 34 L54 48 M66 36 L70 50"}},
    {"milk",
     {"ffffff M28 34 L38 16 L62 16 L72 34 L72 92 L28 92 Z", "8fd0ef R28 50 44 22 0", "5b9bd5 R36 6 28 12 3"}},
    {"egg", {"fff2dc M50 10 C80 14 94 90 50 90 C6 90 20 14 50 10 Z", "~7 ffffff M34 52 Q34 36 42 28"}},
    {"apple",
     {"e8574f M50 28 C90 8 104 66 66 90 Q50 84 34 90 C-4 66 10 8 50 28 Z", "~7 8a5a30 M50 28 Q50 14 58 8",
      "6cba52 M56 16 Q72 2 84 12 Q74 26 56 16 Z"}},
    {"fish",
     {"6fb1e0 M8 50 Q34 16 66 44 L92 24 L88 50 L92 76 L66 56 Q34 84 8 50 Z", "~9 3a2433 M26 46 L26 47",
      "~5 dff1fb M44 38 Q52 50 44 62"}},
    {"wood",
     {"b97a3a R18 30 66 20 9", "a8703c R18 52 66 20 9", "f0d2a8 O20 40 8 10", "f0d2a8 O20 62 8 10",
      "b97a3a R28 10 56 20 9", "f0d2a8 O30 20 8 10"}},
    {"brick", {"d9694a R8 54 40 26 3", "e37f5f R52 54 40 26 3", "ee9676 R30 24 40 26 3"}},
    {"iron",
     {"9fb4c8 M22 54 L78 54 L92 84 L8 84 Z", "c9d7e4 M34 24 L66 24 L78 54 L22 54 Z",
      "~6 ffffff M38 32 L60 32"}},
    {"cloth", {"@ R20 18 60 64 6", "@+ O50 20 30 10", "~5 ffffff M28 44 Q50 54 72 44 M28 60 Q50 70 72 60"}},
    {"bear",
     {"c98a4b O26 24 14 14", "c98a4b O74 24 14 14", "d99a55 O50 52 38 36", "f7dfc0 O50 64 17 13",
      "~9 3a2433 M36 46 L36 47 M64 46 L64 47 M50 60 L50 61"}},
    {"book", {"@ R16 12 66 76 5", "ffffff R24 78 58 10 2", "ffe9b0 R30 26 38 16 2"}},
    {"juice",
     {"~6 f2709a M56 30 L68 4", "f7a13a M24 28 L76 28 L68 92 L32 92 Z",
      "ffd98a M24 28 L76 28 L75 40 L25 40 Z", "ffe16b O76 26 15 15"}},
    {"cake",
     {"fff2dc M10 52 L90 52 L86 86 L14 86 Z",
      "f2a0b8 M8 52 Q8 32 50 32 Q92 32 92 52 Q82 64 74 54 Q62 66 50 54 Q38 66 26 54 Q16 62 8 52 Z",
      "e8574f O50 24 11 11"}},
    {"honey",
     {"f7b64a M20 30 L80 30 Q92 60 78 90 L22 90 Q8 60 20 30 Z", "ffffff R24 48 52 24 3",
      "e8574f R18 14 64 18 5", "~6 f7a13a M36 60 L64 60"}},
    {"tea",
     {"~8 6cba52 M74 44 Q96 42 90 60 Q84 72 70 68", "7fd062 M14 36 L78 36 Q78 84 46 86 Q14 84 14 36 Z",
      "~5 d5dfe8 M34 26 Q28 18 36 8 M54 26 Q48 18 56 8"}},
    {"flower",
     {"~7 5aa944 M50 56 L50 94", "@ O50 22 14 14", "@ O74 40 14 14", "@ O64 66 14 14", "@ O36 66 14 14",
      "@ O26 40 14 14", "ffe16b O50 46 13 13"}},
    {"glass",
     {"bfe5ff M26 12 L74 12 L66 58 Q50 70 34 58 Z", "bfe5ff R46 60 8 22 0", "bfe5ff R30 82 40 8 4",
      "~5 ffffff M36 20 L40 46"}},
    {"paper",
     {"ffffff M22 8 L62 8 L80 26 L80 92 L22 92 Z", "dbe8f5 M62 8 L62 26 L80 26 Z",
      "~5 b4c2d0 M34 44 L68 44 M34 58 L68 58 M34 72 L56 72"}},
    {"shoe",
     {"@ M10 40 L42 32 Q52 56 84 58 Q96 62 92 78 L10 78 Z", "ffffff R8 74 86 10 4",
      "~5 ffffff M44 44 L54 38 M52 52 L62 46"}},
    {"rice", {"ffffff M50 10 Q92 60 84 76 Q80 88 50 88 Q20 88 16 76 Q8 60 50 10 Z", "3f4f46 R34 60 32 28 3"}},
    {"car",
     {"@ M8 72 L8 54 L24 50 L34 30 L68 30 L80 50 L92 54 L92 72 Z", "dff1fb M32 50 L39 36 L49 36 L49 50 Z",
      "dff1fb M54 50 L54 36 L65 36 L72 50 Z", "5a6272 O28 74 11 11", "5a6272 O72 74 11 11"}},
    {"bike",
     {"~8 5a6272 O26 64 18 18 O74 64 18 18", "~8 @ M26 64 L42 34 L66 34 L74 64 M42 34 L52 64 L66 34 M26 64 "
                                             "L52 64 M62 22 L68 34 M58 22 L72 20 M36 30 L48 30"}},
    {"hay",
     {"f0c95a R12 30 76 52 10", "~6 d9a83a M16 44 L84 44 M16 58 L84 58 M16 71 L84 71",
      "~6 c8573f M34 30 L34 82 M66 30 L66 82"}},
    {"chair",
     {"~9 b97a3a M26 60 L24 92 M74 60 L76 92 M36 58 L36 80 M64 58 L64 80", "d99a55 R22 10 56 34 8",
      "~6 b97a3a M38 16 L38 40 M50 16 L50 40 M62 16 L62 40", "e8b06a R16 46 68 16 6"}},
    {"pot",
     {"d9794f M20 42 L80 42 L70 92 L30 92 Z", "e8946a R14 32 72 16 4", "~6 5aa944 M50 32 L50 14",
      "7fd062 M50 26 Q30 24 26 6 Q46 6 50 26 Z", "7fd062 M50 22 Q66 20 72 4 Q54 4 50 22 Z"}},
    {"ribbon",
     {"@ M46 44 Q16 10 10 30 Q6 60 46 50 Z", "@ M54 44 Q84 10 90 30 Q94 60 54 50 Z",
      "@- M46 52 L26 92 L42 86 L52 56 Z", "@- M54 52 L74 92 L58 86 L48 56 Z", "@+ R40 38 20 20 6"}},
    {"blocks",
     {"ec6a5e R8 52 40 40 5", "55a5dd R52 52 40 40 5", "ffd65c R30 10 40 40 5",
      "~7 ffffff M42 40 L50 20 L58 40 M45 33 L55 33"}},
    {"music",
     {"b97a3a R10 46 80 42 6", "d99a55 M10 46 L20 16 L92 16 L90 46 Z", "ffcf45 R24 58 52 16 4",
      "~7 e8574f M40 36 L40 20 L60 16 L60 32"}},
    {"flour",
     {"ffffff M22 24 Q50 34 78 24 Q94 60 82 90 L18 90 Q6 60 22 24 Z",
      "f3e3c3 M26 24 L20 8 L80 8 L74 24 Q50 32 26 24 Z",
      "~6 d9a83a M50 82 L50 50 M50 62 L38 52 M50 62 L62 52 M50 74 L38 64 M50 74 L62 64"}},
    {"cookie",
     {"e0a050 O50 50 40 40", "f0bd7a O46 46 32 31", "7a4a2a O36 36 6 5", "7a4a2a O60 34 5 5",
      "7a4a2a O42 60 6 5", "7a4a2a O66 56 6 5"}},
    {"ball",
     {"ffcf45 R42 6 16 14 4", "@ O50 56 37 36", "@+ M14 50 Q50 64 86 50 L86 62 Q50 76 14 62 Z",
      "~7 ffffff M28 42 Q32 30 42 27"}},
    {"bell",
     {"@ M50 12 Q76 16 76 46 Q76 66 90 76 L10 76 Q24 66 24 46 Q24 16 50 12 Z", "@- O50 82 10 8",
      "~7 ffffff M36 32 Q32 42 33 54", "ffcf45 O50 12 7 7"}},
    {"wreath",
     {"~20 4f9a44 O50 50 30 30", "~13 @ O50 50 30 30", "ec6a5e O26 32 6 6", "ffd65c O74 34 6 6",
      "ec6a5e O78 62 6 6", "ffd65c O24 66 6 6", "ec6a5e M50 74 L30 66 L32 90 Z",
      "ec6a5e M50 74 L70 66 L68 90 Z"}},
    {"candle",
     {"@ R34 38 32 50 5", "@+ M34 40 Q42 58 50 42 Q58 54 66 40 L66 38 L34 38 Z",
      "ffb23a M50 4 Q66 24 50 36 Q34 24 50 4 Z", "fff0a0 O50 26 5 7", "d9a83a R20 84 60 10 5"}},
    {"phone", {"5a6272 R28 6 44 88 9", "8fd0ef R34 18 32 58 2", "~6 ffffff M50 85 L50 86"}},
    {"cheese",
     {"ffd65c M8 56 L72 18 Q92 26 92 56 L92 84 L8 84 Z", "f0b429 O36 66 9 7", "f0b429 O66 72 8 6",
      "f0b429 O70 42 7 6"}},
    {"candy",
     {"ffb3c9 M8 34 L30 44 L30 56 L8 66 Z", "ffb3c9 M92 34 L70 44 L70 56 L92 66 Z", "@ O50 50 24 24",
      "~6 ffffff M38 44 Q50 36 62 44"}},
    {"drink", {"d5dfe8 R28 14 44 76 8", "@ R28 30 44 44 0", "~6 ffffff M38 40 L38 64"}},
    {"veg",
     {"6cba52 M46 34 Q26 6 40 4 Q50 16 52 30 Q60 6 74 8 Q74 24 58 36 Z",
      "f7913a M36 34 Q66 26 68 40 Q66 70 46 96 Q30 62 36 34 Z", "~5 ffc08a M44 50 L54 50 M46 64 L54 64"}},
};

// Turns the colour word of a layer into a Colour. A word starting with '@' is worked out from the
// tint; anything else is read as hexadecimal digits, so "f0b429" gives 0xf0b429, from which the
// return builds the Colour. The word must not be empty, because its first character is read
// unchecked.
Colour colourOf(std::string_view text, const Colour& tint)
{
    if (text.front() == '@') {
        // Just the exact words "@+" and "@-" change the tint. Any other word with '@' in front,
        // the plain "@" included, gives the tint as it was passed in, so a new variant needs its
        // own test here.
        return text == "@+" ? tint.light(0.4) : text == "@-" ? tint.dark(0.2) : tint;
    }
    // Zero is what a word without a leading hexadecimal digit ends up as, because from_chars
    // leaves its output untouched when it finds no number.
    uint32_t rgb = 0;
    // The word is a slice of a longer literal with no terminator of its own, so both ends are
    // passed. Base 16 takes no prefix here: in "0xf0b429" the parsing would stop at the x and give
    // 0.
    std::from_chars(text.data(), text.data() + text.size(), rgb, 16);
    return rgb;
}

} // namespace

// Matches the whole name, with case and spaces counting: "medal to win" is a key of its own next
// to "medal". True means that icon() will draw that entry and not its fallback, as both look in
// the same table.
bool hasIcon(std::string_view name)
{
    return kIcons.contains(name);
}

// Works in box units once the box is placed, so the numbers in the table hold for every size. The
// tint reaches only the colour words with '@': "coin" looks the same under any tint, while "medal
// to win" is made of it entirely. side has to be greater than 0, because the outline width is
// divided by the scale derived from it.
void icon(Canvas& canvas, std::string_view name, double cx, double cy, double side, const Colour& tint)
{
    auto found = kIcons.find(name);
    // The entry "question" must stay in the table, since at() throws std::out_of_range for a
    // missing key. Both branches refer to a vector inside the table, so no layers are copied.
    const Layers& layers = found == kIcons.end() ? kIcons.at("question") : found->second;
    // This is the size of one box unit on the canvas: a side of 40 gives 0.4, so a disc of radius
    // 42 comes out with radius 16.8.
    double scale = side / 100;
    // The box starts at the upper left of the square, hence half a side is taken off the centre.
    // With cx 200 and side 40 the left edge is 180, and the middle of the box lands at 180 + 50 ×
    // 0.4 = 200. The object has a name so that it lives until the function returns; an unnamed one
    // would be gone before the first layer is drawn.
    Placed placed(canvas, cx - side / 2, cy - side / 2, scale);
    // The caller's setting has two uses: it tells whether outlines are wanted at all, and it is
    // what gets restored at the end. It must be read before the next line overwrites it.
    double before = canvas.outline();
    // Dividing by the scale makes 1.1 a minimum measured outside the box, while 3.5 is the minimum
    // inside it. At side 40, 1.1 / 0.4 is 2.75 and 3.5 wins; at side 20 the result is 5.5, which
    // keeps the line of a small icon from getting thinner. The change comes at a side of about 31.
    // A caller without outlines keeps 0.
    canvas.outline(before > 0 ? std::max(3.5, 1.1 / scale) : 0);
    // Each layer becomes a fresh string_view on its literal, so cutting pieces off the front moves
    // this local view and leaves the table intact for the next call.
    for (std::string_view layer : layers) {
        // Zero stands for a filled shape. It is set anew for each layer, so the width of a line
        // does not carry over to the next one.
        double width = 0;
        if (layer.front() == '~') {
            // atof ignores the length of the view and reads on until a character that cannot
            // belong to a number. This works because the view points into a null-terminated
            // literal and a space follows the width. In "~8 e8574f" the space gives 8; without it,
            // e8574 would be taken for an exponent.
            width = std::atof(layer.data() + 1);
            // Cuts up to and including the space, so "~7 ffd9d2 M26 42" becomes "ffd9d2 M26 42"
            // and both kinds of layer look alike from here on.
            layer.remove_prefix(layer.find(' ') + 1);
        }
        // Each layer needs this space between colour and path. Without it find() gives npos, and
        // remove_prefix() below may not go past the end of the view.
        size_t space = layer.find(' ');
        Colour colour = colourOf(layer.substr(0, space), tint);
        // The colour has been read by now, so its word can go. The space stays, and the canvas
        // gets a path that starts with a blank.
        layer.remove_prefix(space);
        if (width > 0) {
            // White strokes carry the icon: give them the outline that filled shapes have.
            if (width > 10 && before > 0) {
                // A broader, darker line goes down first and the proper one covers its middle. For
                // "tick" the width is 18; with an outline of 3.5 this line is 25 wide, and 3.5
                // shows on each side. canvas.outline() is here the value set above for the box,
                // not the caller's, so it fits the units of the width. The test goes by width, not
                // by colour: the brown line of "lens", 12 wide, gets a rim too, while the white
                // lines of "share", 9 wide, do not.
                canvas.stroke(layer, colour.mix(kInk, 0.62), width + 2 * canvas.outline());
            }
            // This has to come after the rim, or the broader line would hide it. Lines up to 10
            // wide are drawn by this call alone.
            canvas.stroke(layer, colour, width);
        } else {
            // A filled layer takes its edge from the outline set before the loop, which is why
            // that value had to be converted to box units.
            canvas.shape(layer, colour);
        }
    }
    // The outline belongs to the canvas and outlives this call, so it is put back for whatever is
    // drawn next. An early return added above would skip this and leave the icon's outline behind.
    canvas.outline(before);
}

} // namespace art
