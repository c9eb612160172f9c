#include "canvas.h"

#include <pango/pangocairo.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numbers>
#include <stdexcept>

namespace art {

namespace {

constexpr const char* kFace = "MigMix 1P";

double nextNumber(std::string_view& text)
{
    size_t start = text.find_first_of("-.0123456789");
    if (start == std::string_view::npos) {
        throw std::runtime_error("path ends early");
    }
    text.remove_prefix(start);
    double value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc()) {
        throw std::runtime_error("bad number in path");
    }
    text.remove_prefix(static_cast<size_t>(end - text.data()));
    return value;
}

} // namespace

Colour Colour::mix(const Colour& other, double share) const
{
    Colour result;
    result.r = r + (other.r - r) * share;
    result.g = g + (other.g - g) * share;
    result.b = b + (other.b - b) * share;
    result.a = a + (other.a - a) * share;
    return result;
}

Colour Colour::fade(double alpha) const
{
    Colour result = *this;
    result.a = alpha;
    return result;
}

Canvas::Canvas(int width, int height)
    : m_width(width), m_height(height),
      m_surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height)),
      m_cairo(cairo_create(m_surface))
{
    cairo_set_line_join(m_cairo, CAIRO_LINE_JOIN_ROUND);
    cairo_set_line_cap(m_cairo, CAIRO_LINE_CAP_ROUND);
}

Canvas::~Canvas()
{
    cairo_destroy(m_cairo);
    cairo_surface_destroy(m_surface);
}

void Canvas::resize(int width, int height)
{
    cairo_destroy(m_cairo);
    cairo_surface_destroy(m_surface);
    m_width = width;
    m_height = height;
    m_surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height);
    m_cairo = cairo_create(m_surface);
}

int Canvas::firstRow() const
{
    for (int y = 0; y < m_height; ++y) {
        const uint32_t* pixels = row(y);
        if (std::any_of(pixels, pixels + m_width, [](uint32_t pixel) { return pixel != 0; })) {
            return y;
        }
    }
    return m_height;
}

void Canvas::copy(const Canvas& from, int fromX, int fromY, int width, int height, int x, int y)
{
    for (int line = 0; line < height; ++line) {
        std::copy_n(from.row(fromY + line) + fromX, width, row(y + line) + x);
    }
    touched();
}

uint32_t* Canvas::row(int y) const
{
    cairo_surface_flush(m_surface);
    return reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(m_surface) +
                                       static_cast<ptrdiff_t>(y) * cairo_image_surface_get_stride(m_surface));
}

void Canvas::touched() const
{
    cairo_surface_mark_dirty(m_surface);
}

void Canvas::source(const Colour& colour)
{
    cairo_set_source_rgba(m_cairo, colour.r, colour.g, colour.b, colour.a);
}

void Canvas::boxPath(double x, double y, double w, double h, double radius)
{
    const double quarter = std::numbers::pi / 2;
    double r = std::min({radius, w / 2, h / 2});
    cairo_new_sub_path(m_cairo);
    if (r <= 0) {
        cairo_rectangle(m_cairo, x, y, w, h);
        return;
    }
    cairo_arc(m_cairo, x + w - r, y + r, r, -quarter, 0);
    cairo_arc(m_cairo, x + w - r, y + h - r, r, 0, quarter);
    cairo_arc(m_cairo, x + r, y + h - r, r, quarter, 2 * quarter);
    cairo_arc(m_cairo, x + r, y + r, r, 2 * quarter, 3 * quarter);
    cairo_close_path(m_cairo);
}

void Canvas::ovalPath(double cx, double cy, double rx, double ry)
{
    cairo_matrix_t kept;
    cairo_get_matrix(m_cairo, &kept);
    cairo_new_sub_path(m_cairo);
    cairo_translate(m_cairo, cx, cy);
    cairo_scale(m_cairo, std::max(rx, 0.01), std::max(ry, 0.01));
    cairo_arc(m_cairo, 0, 0, 1, 0, 2 * std::numbers::pi);
    cairo_close_path(m_cairo);
    cairo_set_matrix(m_cairo, &kept);
}

void Canvas::polyPath(const std::vector<Point>& points)
{
    cairo_new_sub_path(m_cairo);
    for (const Point& point : points) {
        cairo_line_to(m_cairo, point.x, point.y);
    }
    cairo_close_path(m_cairo);
}

void Canvas::path(std::string_view text)
{
    while (true) {
        size_t start = text.find_first_of("MLCQZOR");
        if (start == std::string_view::npos) {
            return;
        }
        char kind = text[start];
        text.remove_prefix(start + 1);
        double n[6] = {};
        const int counts[] = {2, 2, 6, 4, 0, 4, 5};
        int count = counts[std::string_view("MLCQZOR").find(kind)];
        for (int i = 0; i < count; ++i) {
            n[i] = nextNumber(text);
        }
        switch (kind) {
        case 'M':
            cairo_move_to(m_cairo, n[0], n[1]);
            break;
        case 'L':
            cairo_line_to(m_cairo, n[0], n[1]);
            break;
        case 'C':
            cairo_curve_to(m_cairo, n[0], n[1], n[2], n[3], n[4], n[5]);
            break;
        case 'Q': {
            double x = 0;
            double y = 0;
            cairo_get_current_point(m_cairo, &x, &y);
            cairo_curve_to(m_cairo, x + (n[0] - x) * 2 / 3, y + (n[1] - y) * 2 / 3,
                           n[2] + (n[0] - n[2]) * 2 / 3, n[3] + (n[1] - n[3]) * 2 / 3, n[2], n[3]);
            break;
        }
        case 'Z':
            cairo_close_path(m_cairo);
            break;
        case 'O':
            ovalPath(n[0], n[1], n[2], n[3]);
            break;
        default:
            boxPath(n[0], n[1], n[2], n[3], n[4]);
            break;
        }
    }
}

void Canvas::fill(const Colour& colour)
{
    source(colour);
    cairo_fill(m_cairo);
}

void Canvas::paintPath(const Colour& colour)
{
    source(colour);
    if (m_line <= 0) {
        cairo_fill(m_cairo);
        return;
    }
    cairo_fill_preserve(m_cairo);
    source(colour.mix(kInk.fade(colour.a), 0.62));
    cairo_set_line_width(m_cairo, m_line);
    cairo_stroke(m_cairo);
}

void Canvas::box(double x, double y, double w, double h, double radius, const Colour& fill)
{
    boxPath(x, y, w, h, radius);
    paintPath(fill);
}

void Canvas::oval(double cx, double cy, double rx, double ry, const Colour& fill)
{
    ovalPath(cx, cy, rx, ry);
    paintPath(fill);
}

void Canvas::poly(const std::vector<Point>& points, const Colour& fill)
{
    polyPath(points);
    paintPath(fill);
}

void Canvas::shape(std::string_view text, const Colour& fill)
{
    path(text);
    paintPath(fill);
}

void Canvas::stroke(std::string_view text, const Colour& colour, double width)
{
    path(text);
    source(colour);
    cairo_set_line_width(m_cairo, width);
    cairo_stroke(m_cairo);
}

void Canvas::line(const std::vector<Point>& points, const Colour& colour, double width)
{
    cairo_new_sub_path(m_cairo);
    for (const Point& point : points) {
        cairo_line_to(m_cairo, point.x, point.y);
    }
    source(colour);
    cairo_set_line_width(m_cairo, width);
    cairo_stroke(m_cairo);
}

void Canvas::fillDown(double y0, double y1, const Colour& top, const Colour& bottom)
{
    cairo_pattern_t* pattern = cairo_pattern_create_linear(0, y0, 0, y1);
    cairo_pattern_add_color_stop_rgba(pattern, 0, top.r, top.g, top.b, top.a);
    cairo_pattern_add_color_stop_rgba(pattern, 1, bottom.r, bottom.g, bottom.b, bottom.a);
    cairo_set_source(m_cairo, pattern);
    cairo_fill(m_cairo);
    cairo_pattern_destroy(pattern);
}

void Canvas::fillAround(double cx, double cy, double radius, const Colour& inner, const Colour& outer)
{
    cairo_pattern_t* pattern = cairo_pattern_create_radial(cx, cy, 0, cx, cy, radius);
    cairo_pattern_add_color_stop_rgba(pattern, 0, inner.r, inner.g, inner.b, inner.a);
    cairo_pattern_add_color_stop_rgba(pattern, 1, outer.r, outer.g, outer.b, outer.a);
    cairo_set_source(m_cairo, pattern);
    cairo_fill(m_cairo);
    cairo_pattern_destroy(pattern);
}

void Canvas::text(const std::string& text, double cx, double cy, double size, const Colour& colour,
                  const Colour& edge, double edgeWidth, double maxWidth)
{
    PangoLayout* layout = pango_cairo_create_layout(m_cairo);
    PangoFontDescription* face = pango_font_description_new();
    pango_font_description_set_family(face, kFace);
    pango_font_description_set_weight(face, PANGO_WEIGHT_BOLD);
    pango_font_description_set_absolute_size(face, size * PANGO_SCALE);
    pango_layout_set_font_description(layout, face);
    pango_layout_set_alignment(layout, PANGO_ALIGN_CENTER);
    pango_layout_set_text(layout, text.data(), static_cast<int>(text.size()));
    int width = 0;
    int height = 0;
    pango_layout_get_pixel_size(layout, &width, &height);
    double squeeze = maxWidth > 0 && width > maxWidth ? maxWidth / width : 1;
    cairo_save(m_cairo);
    cairo_translate(m_cairo, cx, cy);
    cairo_scale(m_cairo, squeeze, 1);
    cairo_move_to(m_cairo, -width / 2.0, -height / 2.0);
    if (edgeWidth > 0) {
        pango_cairo_layout_path(m_cairo, layout);
        source(edge);
        cairo_set_line_width(m_cairo, edgeWidth * 2);
        cairo_stroke(m_cairo);
        cairo_move_to(m_cairo, -width / 2.0, -height / 2.0);
    }
    source(colour);
    pango_cairo_show_layout(m_cairo, layout);
    cairo_new_path(m_cairo);
    cairo_restore(m_cairo);
    pango_font_description_free(face);
    g_object_unref(layout);
}

void Canvas::png(const std::string& file) const
{
    cairo_surface_flush(m_surface);
    cairo_status_t status = cairo_surface_write_to_png(m_surface, file.c_str());
    if (status != CAIRO_STATUS_SUCCESS) {
        throw std::runtime_error(file + ": " + cairo_status_to_string(status));
    }
}

Placed::Placed(Canvas& canvas, double x, double y, double scale, double degrees)
    : Placed(canvas, x, y, scale, scale, degrees)
{
}

Placed::Placed(Canvas& canvas, double x, double y, double scaleX, double scaleY, double degrees)
    : m_canvas(canvas)
{
    cairo_save(canvas.cairo());
    cairo_translate(canvas.cairo(), x, y);
    cairo_rotate(canvas.cairo(), degrees * std::numbers::pi / 180);
    cairo_scale(canvas.cairo(), scaleX, scaleY);
}

Placed::Placed(Canvas& canvas, const cairo_matrix_t& matrix) : m_canvas(canvas)
{
    cairo_save(canvas.cairo());
    cairo_transform(canvas.cairo(), &matrix);
}

Placed::~Placed()
{
    cairo_restore(m_canvas.cairo());
}

double chance(uint32_t seed, uint32_t n)
{
    uint32_t x = seed * 2654435761u ^ (n + 1) * 40503u;
    x ^= x >> 15;
    x *= 2246822519u;
    x ^= x >> 13;
    x *= 3266489917u;
    x ^= x >> 16;
    return x / 4294967296.0;
}

int pick(uint32_t seed, uint32_t n, int count)
{
    return static_cast<int>(chance(seed, n) * count);
}

} // namespace art
