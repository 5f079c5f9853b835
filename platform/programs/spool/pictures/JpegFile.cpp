#include "platform/programs/spool/pictures/JpegFile.h"

#include <csetjmp>
#include <cstdio>
#include <stdexcept>
#include <string>

// Each needs the one before it.
#include <jpeglib.h>

#include <jerror.h>

namespace platform {

/// What the library cannot do would end the process, if it did not jump out of it: so every call goes through `run`.
class JpegFile::Decoder {
public:
  Decoder() {
    state.err = jpeg_std_error(&errors_);
    errors_.error_exit = [](j_common_ptr common) {
      std::longjmp(static_cast<Errors*>(common->err)->wayOut, 1);
    };
    errors_.emit_message = [](j_common_ptr common, int) {
      // Other warnings are harmless. With this one the rest of the picture would be grey.
      if (common->err->msg_code == JWRN_JPEG_EOF) common->err->error_exit(common);
    };
    run([this] { jpeg_create_decompress(&state); });
    progress_.progress_monitor = [](j_common_ptr common) {
      if (reinterpret_cast<j_decompress_ptr>(common)->input_scan_number > kMostScans)
        ERREXIT(common, JERR_NOTIMPL);
    };
    state.progress = &progress_;
  }
  ~Decoder() { jpeg_destroy_decompress(&state); }
  Decoder(const Decoder&) = delete;

  /// The call must have no objects with destructors.
  template <class Call>
  void run(Call call) {
    if (setjmp(errors_.wayOut)) throw std::runtime_error(getReason());
    call();
  }

  jpeg_decompress_struct state{};

private:
  // A photo that appears bit by bit has ten. A small file could ask for thousands, and for hours.
  static constexpr int kMostScans = 100;

  struct Errors : jpeg_error_mgr {
    std::jmp_buf wayOut;
  };

  std::string getReason() {
    if (errors_.msg_code == JWRN_JPEG_EOF) return "the picture is cut off: the rest of its file is missing";
    char reason[JMSG_LENGTH_MAX];
    errors_.format_message(reinterpret_cast<j_common_ptr>(&state), reason);
    return std::string("the picture cannot be read: ") + reason;
  }

  Errors errors_{};
  jpeg_progress_mgr progress_{};
};

JpegFile::JpegFile(std::span<const std::byte> bytes) : decoder_(std::make_unique<Decoder>()) {
  jpeg_decompress_struct& state = decoder_->state;
  decoder_->run([&] {
    jpeg_mem_src(&state, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
    jpeg_read_header(&state, TRUE);
  });
  checkSize({static_cast<int>(state.image_width), static_cast<int>(state.image_height)});
  if (state.jpeg_color_space == JCS_CMYK || state.jpeg_color_space == JCS_YCCK)
    throw std::runtime_error("the picture has the inks of a printing press (CMYK): save it in RGB colours");
  state.out_color_space = JCS_EXT_BGR;
  decoder_->run([&] { jpeg_start_decompress(&state); });
  size_ = {static_cast<int>(state.output_width), static_cast<int>(state.output_height)};
  rows_.resize(raster::rowBytes(size_.width, raster::Format::k24) * kRowsAtOnce);
}

JpegFile::~JpegFile() = default;

raster::Pixels JpegFile::readRows() {
  const size_t pitch = raster::rowBytes(size_.width, raster::Format::k24);
  jpeg_decompress_struct& state = decoder_->state;
  const JDIMENSION first = state.output_scanline;
  decoder_->run([&] {
    while (state.output_scanline < state.output_height && state.output_scanline < first + kRowsAtOnce) {
      auto* row = reinterpret_cast<JSAMPROW>(rows_.data() + pitch * (state.output_scanline - first));
      jpeg_read_scanlines(&state, &row, 1);
    }
  });
  return {.top = rows_.data(),
          .pitch = static_cast<ptrdiff_t>(pitch),
          .size = {size_.width, static_cast<int>(state.output_scanline - first)},
          .format = raster::Format::k24};
}

}  // namespace platform
