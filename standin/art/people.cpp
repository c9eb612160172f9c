// The animations of all characters: each moves a few parts.

#include "characters.h"
#include "ssbp.h"

#include <set>

namespace art {

namespace {

// A character's parts at one scale.
class Figure
{
public:
    // Holds the file by reference and the picture name as a bare pointer, so both must outlive the
    // figure.
    Figure(Ssbp& file, const char* picture, double scale) : m_file(file), m_picture(picture), m_scale(scale)
    {
    }

    void part(const char* name, const Cell& cell)
    {
        // The origin changes from units in the cell to a share of its size, and the vertical share
        // is counted from the bottom: an originY of 5 in a cell 20 high gives 0.75. Keys name no
        // part, so they have to follow the part they belong to.
        m_file.part(name, m_picture, cell.x * m_scale, cell.y * m_scale, cell.w * m_scale, cell.h * m_scale,
                    cell.originX / cell.w, 1 - cell.originY / cell.h);
    }
    void key(int frame, double x, double y, double turn = 0, bool show = false)
    {
        // Only the place is scaled; the turn is an angle and stays the same at every size.
        m_file.key(frame, {x * m_scale, y * m_scale, turn}, show);
    }

private:
    Ssbp& m_file;
    const char* m_picture;
    double m_scale;
};

// One motion of a person: the swing of legs and arms in degrees, the hop of the body in units.
struct Motion
{
    const char* name;
    int frames;
    double legs;
    double arms;
    double lift; // arms held up
    double hop;
};
// A motion with a lift above zero counts as a jump in writeMotion and as the strong sway in
// writeThing, so the lift is a switch as well as an angle.
const Motion kMotions[] = {
    {"wait", 60, 0, 3, 0, 0.7}, {"walk", 24, 26, 24, 0, 1.6}, {"reaction", 48, 4, 14, 140, 9}};

void writeMotion(Ssbp& file, const std::string& set, const Motion& motion, bool back, double scale)
{
    file.animation(set + '/' + motion.name, motion.frames);
    Figure a(file, "P", scale);
    int n = motion.frames;
    bool jump = motion.lift > 0;
    double stride = motion.legs;
    // Swings a limb from one side through its rest to the other and back. The last key repeats the
    // first so that the loop closes without a jerk: a walk of 24 frames has keys at 0, 6, 12, 18
    // and 23. In a jump the limb also rises with the body; otherwise its joint stays in place.
    auto swinging = [&](const char* name, const Cell& cell, double x, double y, double rest, double swing) {
        a.part(name, cell);
        double lifted = jump ? motion.hop : 0;
        a.key(0, x, y, rest + swing);
        a.key(n / 4, x, y + lifted, rest);
        a.key(n / 2, x, y, rest - swing);
        a.key(n * 3 / 4, x, y + lifted, rest);
        a.key(n - 1, x, y, rest + swing);
    };
    // Uses the same frames as swinging, so that body, head and limbs keep time. Change the key
    // frames in both or neither.
    auto bobbing = [&](const char* name, const Cell& cell, double x, double y) {
        a.part(name, cell);
        a.key(0, x, y);
        a.key(n / 4, x, y + motion.hop);
        a.key(n / 2, x, y);
        a.key(n * 3 / 4, x, y + motion.hop);
        a.key(n - 1, x, y);
    };
    // Parts are added from the far side to the near one, because later parts lie over earlier
    // ones. Arm and leg of one side swing against each other: at frame 0 of the walk the far arm
    // has -24 and the far leg 26.
    swinging("arm_far", kArm, 8, 36, -motion.lift, -motion.arms);
    swinging("leg_far", kLeg, 4, 15, 0, stride);
    swinging("leg_near", kLeg, -4, 14, 0, -stride);
    bobbing("body", back ? kBodyBack : kBody, 0, 15);
    swinging("arm_near", kPropArm, -8, 35, motion.lift, motion.arms);
    bobbing("head", back ? kHeadBack : kHead, back ? 0 : -1, 37);
}

void writePerson(Ssbp& file, const std::string& picture, double scale, bool guide)
{
    file.picture("P", picture);
    // The guide's small figure has a set of its own.
    std::string set = guide ? "motion2_" : "motion_";
    // Only the two left-facing views are keyed, from the front and from behind. The right-facing
    // ones refer to them with the mirror flag set, so each of the motions yields four animations.
    for (const Motion& motion : kMotions) {
        std::string name = std::string("/") + motion.name;
        writeMotion(file, set + "dl", motion, false, scale);
        file.same(set + "dr" + name, set + "dl" + name, true);
        writeMotion(file, set + "ul", motion, true, scale);
        file.same(set + "ur" + name, set + "ul" + name, true);
    }
}

constexpr double kGuideScale = 5.4; // about 470 high with the hat

// The guide on loading screens and in dialogs, told apart by face and pose.
void writeGuideTalk(Ssbp& file, const std::set<std::string>& reactions)
{
    // This picture has a key of its own because the same file already uses "P" for the guide's
    // small figure.
    file.picture("B", "chara_1_big");
    for (const std::string& name : reactions) {
        // The face also decides the pose. Reaction names come from the game's tables too, and one
        // that isn't known here falls back to the talking face 1.
        int face = name == "sleep" ? 2 : name == "surprised" ? 3 : 1;
        int n = face == 2 ? 90 : 48;
        file.animation("motion_dl/" + name, n);
        Figure a(file, "B", kGuideScale);
        double hop = face == 3 ? 4 : 0.8;
        // Keys a part at rest, in the middle at its furthest, and at rest again on the last frame.
        // The head gets the hop with every face, while arms and body rise only when surprised.
        auto still = [&](const char* part, const Cell& cell, double x, double y, double turn, double swing,
                         double rise) {
            a.part(part, cell);
            a.key(0, x, y, turn);
            a.key(n / 2, x, y + rise, turn + swing);
            a.key(n - 1, x, y, turn);
        };
        still("arm_far", kArm, 8, 36, face == 3 ? -130 : -14, face == 3 ? -20 : -6, face == 3 ? hop : 0);
        still("leg_far", kLeg, 4, 15, 0, 0, 0);
        still("leg_near", kLeg, -4, 14, 0, 0, 0);
        still("body", kBody, 0, 15, 0, 0, face == 3 ? hop : 0);
        still("arm_near", kArm, -8, 34,
              face == 3   ? 130
              : face == 1 ? 60
                          : 12,
              face == 1 ? 24 : 5, face == 3 ? hop : 0);
        double nod = face == 2 ? 9 : face == 1 ? 3 : 0;
        still("head", kFaces[face], -1, 37, face == 2 ? 6 : -2, nod, hop);
        if (face == 1) {
            // The mouth closes between the words: the quiet face comes and goes over the talking one.
            a.part("quiet", kHead);
            // The quiet face shows for 6 frames out of every 12. It has to sit on the moving head,
            // so its place is worked out along the same rise and fall: with 48 frames the keys at
            // 0, 12, 24 and 36 give a way of 0, 0.5, 1 and 0.5.
            for (int i = 0; i < n; i += 12) {
                double way = (i < n / 2 ? i : n - i) * 2.0 / n;
                a.key(i, -1, 37 + hop * way, -2 + nod * way, true);
                file.hide(i + 6);
            }
        }
    }
}

std::string writeThing(const Thing& thing)
{
    Ssbp file;
    file.picture("P", "chara_" + std::to_string(thing.id));
    // Things borrow only the names of the motions and whether they jump. Legs, arms and frame
    // counts are ignored, and each animation takes 48 frames.
    for (const Motion& motion : kMotions) {
        std::string name = motion.name;
        int n = 48;
        double sway = motion.lift > 0 ? 16 : 5;
        file.animation("motion_dl/" + name, n);
        // The whole picture is a single part that turns about the middle of its lower edge.
        file.part("it", "P", 0, 0, 124, 94, 0.5, 0);
        const double way[] = {0, 1, 0, -1, 0};
        for (int i = 0; i <= 4; ++i) {
            // The keys fall at 0, 12, 24, 36 and 47; the limit keeps the last one inside the
            // animation instead of at frame 48.
            file.key(std::min(n * i / 4, n - 1), {0, thing.height + way[i] * sway, way[i] * 3});
        }
        // A thing has no back view, so the upward directions reuse the downward ones. The last
        // refers to the already mirrored one and therefore needs no flag.
        file.same("motion_dr/" + name, "motion_dl/" + name, true);
        file.same("motion_ul/" + name, "motion_dl/" + name, false);
        file.same("motion_ur/" + name, "motion_dr/" + name, false);
    }
    return file.text();
}

void greyed(Canvas& c)
{
    for (int y = 0; y < c.height(); ++y) {
        uint32_t* row = c.row(y);
        for (int x = 0; x < c.width(); ++x) {
            uint32_t p = row[x];
            // Weighs red, green and blue by 30, 59 and 11 percent and takes three quarters, so
            // white becomes 191 and pure red 57. The alpha stays. The result never exceeds the
            // brightest channel, which keeps premultiplied pixels valid.
            uint32_t light = ((p >> 16 & 255) * 30 + (p >> 8 & 255) * 59 + (p & 255) * 11) / 100 * 3 / 4;
            row[x] = (p & 0xff000000u) | light << 16 | light << 8 | light;
        }
    }
    // The pixels were changed behind cairo's back, so this has to come after the loop and before
    // any more drawing.
    c.touched();
}

} // namespace

void addPeople(Plan& plan)
{
    // Id 0 is always in the set. A row without a citizen_id also reads as 0 and so adds nothing
    // new.
    std::set<int> ids = {0};
    for (const picojson::value& row : plan.table("master_citizen")) {
        ids.insert(number(row, "citizen_id"));
    }
    for (const Person& person : allPersons()) {
        ids.insert(person.id);
    }
    for (const Thing& thing : allThings()) {
        // Removed before the loop over persons, so that a thing isn't also planned as a person. It
        // therefore gets no grey twin either.
        ids.erase(thing.id);
        std::string name = "res/human_ss5/chara_" + std::to_string(thing.id);
        std::string kind = thing.kind;
        plan.picture(name, 124, 94, [kind](Canvas& c) { drawThing(c, kind); });
        plan.file(name + ".ssbp", [thing] { return writeThing(thing); });
    }
    std::set<std::string> reactions = {"speak", "sleep", "surprised"};
    for (const char* table : {"master_tutorial", "master_loading_tips"}) {
        for (const picojson::value& row : plan.table(table)) {
            std::string name = word(row, "reaction");
            // The name becomes part of an animation's path, so names that are empty or contain
            // blanks, slashes or line breaks are passed over.
            if (!name.empty() && name.find_first_of(" /\t\r\n") == std::string::npos) {
                reactions.insert(name);
            }
        }
    }
    for (int id : ids) {
        bool guide = id == 1;
        for (const char* kind : {"chara_", "chara_gray_"}) {
            // Index 6 is the ending zero of "chara_" but the g of "chara_gray_".
            bool grey = kind[6] == 'g';
            std::string picture = kind + std::to_string(id);
            plan.picture("res/human_ss5/" + picture, kSheetWidth, kSheetHeight, [=](Canvas& c) {
                drawSheet(c, personOf(id), 1, false);
                if (grey) {
                    greyed(c);
                }
            });
            plan.file("res/human_ss5/" + picture + ".ssbp", [=] {
                Ssbp file;
                // Only the guide's coloured file gets the motion2_ set and the talking animations.
                // The grey one keeps the ordinary set, like every other person here.
                writePerson(file, picture, 1, guide && !grey);
                if (guide && !grey) {
                    writeGuideTalk(file, reactions);
                }
                return file.text();
            });
        }
    }
    // The name must match the one writeGuideTalk refers to, and the scale the one it uses for the
    // parts. The fourth passer shows the same person but is a separate picture with the ordinary
    // motions.
    plan.picture("res/human_ss5/chara_1_big", static_cast<int>(kGuideSheetWidth * kGuideScale),
                 static_cast<int>(kSheetHeight * kGuideScale),
                 [](Canvas& c) { drawSheet(c, personOf(1), kGuideScale, true); });
    // Walkers that pass close by on the title screen; the fourth is a rare guest.
    const int passers[] = {2, 4, 10005, 1};
    for (int i = 0; i < 4; ++i) {
        constexpr double scale = 5.4;
        std::string name = "chara_big_" + std::to_string(i + 1);
        int id = passers[i];
        plan.picture("res/human_ss5/" + name, static_cast<int>(kSheetWidth * scale),
                     static_cast<int>(kSheetHeight * scale),
                     [=](Canvas& c) { drawSheet(c, personOf(id), scale, false); });
        plan.file("res/human_ss5/" + name + ".ssbp", [=] {
            Ssbp file;
            writePerson(file, name, scale, false);
            return file.text();
        });
    }
    // The feet lie at y 214, below the picture's 170, so the legs are cut off. At 2.45 the figure
    // is about 184 high, which puts its top near y 30.
    plan.picture("res/ui/guide", 150, 170, [](Canvas& c) { figure(c, 1, 76, 214, 2.45); });
}

} // namespace art
