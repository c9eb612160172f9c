// Writes the text of an animation file.
#pragma once

#include <sstream>
#include <string>

namespace art {

struct Pose
{
    double x = 0, y = 0;
    double rotation = 0; // degrees, clockwise
    double scale = 1;
    double opacity = 255;
};

class Ssbp
{
public:
    Ssbp() { m_out << "ssbp 1\n"; }

    // A picture file of the same folder under a short name.
    void picture(const std::string& name, const std::string& file)
    {
        m_out << "picture " << name << ' ' << file << ".png\n";
    }
    void animation(const std::string& name, int frames)
    {
        m_out << "animation " << name << " frames=" << frames << " fps=30\n";
    }
    // The piece (x, y, w, h) of a picture; it hangs and turns at the anchor, given as shares from the lower
    // left, and goes with the parent, an earlier part.
    void part(const std::string& name, const std::string& picture, double x, double y, double w, double h,
              double anchorX = 0.5, double anchorY = 0.5, const std::string& parent = "-")
    {
        m_out << "part " << name << " picture=" << picture << " rect=" << x << ',' << y << ',' << w << ','
              << h << " anchor=" << anchorX << ',' << anchorY << " parent=" << parent << '\n';
    }
    // A part that an earlier key has hidden appears again with "show".
    void key(int frame, const Pose& pose, bool show = false)
    {
        m_out << "key " << frame << " x=" << pose.x << " y=" << pose.y << " rotation=" << pose.rotation
              << " scale=" << pose.scale << ',' << pose.scale << " opacity=" << pose.opacity
              << (show ? " show\n" : "\n");
    }
    void hide(int frame) { m_out << "key " << frame << " hide\n"; }
    void same(const std::string& name, const std::string& as, bool mirrored)
    {
        m_out << "same " << name << " as " << as << (mirrored ? " flip=x\n" : "\n");
    }
    std::string text() const { return m_out.str(); }

private:
    std::ostringstream m_out;
};

} // namespace art
