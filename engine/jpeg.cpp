#include "engine/jpeg.h"

#include <algorithm>
#include <csetjmp>
#include <cstdio> // jpeglib.h needs it
#include <utility>

#include <jerror.h>
#include <jpeglib.h>

namespace engine {
namespace {

struct Faults : jpeg_error_mgr
{
    std::jmp_buf wayOut;
    jpeg_progress_mgr progress;
};

void leave(j_common_ptr reader)
{
    std::longjmp(static_cast<Faults*>(reader->err)->wayOut, 1);
}

// Where data are missing or damaged, the reader warns and makes something up.
void leaveWhenDamaged(j_common_ptr reader, int level)
{
    switch (level < 0 ? reader->err->msg_code : 0) {
    case JWRN_JPEG_EOF: // a single scan may be whole without the mark at its end
        if (!jpeg_has_multiple_scans(reinterpret_cast<j_decompress_ptr>(reader))) {
            return;
        }
        [[fallthrough]];
    case JWRN_HIT_MARKER:
    case JWRN_HUFF_BAD_CODE:
    case JWRN_MUST_RESYNC:
        leave(reader);
    }
}

// Each scan goes over the whole picture, though it may be a few bytes long. Real pictures have about ten.
void leaveEndlessScans(j_common_ptr reader)
{
    constexpr int kMostScans = 100;
    if (reinterpret_cast<j_decompress_ptr>(reader)->input_scan_number > kMostScans) {
        leave(reader);
    }
}

// A fault leaves it by a jump, so nothing in here may have a destructor.
bool read(jpeg_decompress_struct& reader, Faults& faults, const std::string& file, unsigned shorterSide,
          SDL_Surface*& surface)
{
    constexpr unsigned kMostReduced = 8;
    if (setjmp(faults.wayOut) != 0) {
        return false;
    }
    jpeg_create_decompress(&reader);
    reader.progress = &faults.progress;
    jpeg_mem_src(&reader, reinterpret_cast<const unsigned char*>(file.data()), file.size());
    jpeg_read_header(&reader, TRUE);
    const unsigned side = std::min(reader.image_width, reader.image_height);
    reader.scale_num = 1;
    reader.scale_denom = 1;
    while (reader.scale_denom < kMostReduced && side / (2 * reader.scale_denom) >= shorterSide) {
        reader.scale_denom *= 2;
    }
    const bool inks = reader.num_components == 4; // pass for red, green, blue and alpha
    reader.out_color_space = inks ? JCS_CMYK : JCS_RGB;
    jpeg_start_decompress(&reader);
    surface =
        SDL_CreateRGBSurfaceWithFormat(0, int(reader.output_width), int(reader.output_height), inks ? 32 : 24,
                                       inks ? SDL_PIXELFORMAT_RGBA32 : SDL_PIXELFORMAT_RGB24);
    while (surface && reader.output_scanline < reader.output_height) {
        JSAMPROW row =
            static_cast<JSAMPROW>(surface->pixels) + size_t(reader.output_scanline) * size_t(surface->pitch);
        jpeg_read_scanlines(&reader, &row, 1);
    }
    return surface != nullptr;
}

} // namespace

Surface readJpeg(const std::string& file, int shorterSide)
{
    jpeg_decompress_struct reader{};
    Faults faults{};
    reader.err = jpeg_std_error(&faults);
    faults.error_exit = leave;
    faults.emit_message = leaveWhenDamaged;
    faults.progress.progress_monitor = leaveEndlessScans;
    SDL_Surface* surface = nullptr;
    const bool whole = read(reader, faults, file, unsigned(shorterSide), surface);
    jpeg_destroy_decompress(&reader);
    Surface picture(surface);
    return whole ? std::move(picture) : nullptr;
}

} // namespace engine
