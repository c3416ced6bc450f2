#include "vorbis.h"

#include <vorbis/vorbisfile.h>

#include <cstring>

// Lets the decoder read memory like a file.
struct Vorbis::File {
  std::string_view data;
  size_t at = 0;
  OggVorbis_File decoder{};

  static size_t read(void* target, size_t size, size_t count, void* file) {
    auto& self = *static_cast<File*>(file);
    count = std::min(count, (self.data.size() - self.at) / size);
    std::memcpy(target, self.data.data() + self.at, size * count);
    self.at += size * count;
    return count;
  }
  static int seek(void* file, ogg_int64_t offset, int from) {
    auto& self = *static_cast<File*>(file);
    if (from == SEEK_CUR) offset += ogg_int64_t(self.at);
    if (from == SEEK_END) offset += ogg_int64_t(self.data.size());
    if (offset < 0 || size_t(offset) > self.data.size()) return -1;
    self.at = size_t(offset);
    return 0;
  }
  static long tell(void* file) { return long(static_cast<File*>(file)->at); }
};

Vorbis::Vorbis(std::string_view file) : file_(new File{file}) {
  OggVorbis_File& decoder = file_->decoder;
  if (ov_open_callbacks(file_.get(), &decoder, nullptr, 0, {File::read, File::seek, nullptr, File::tell}) != 0) return;
  channels_ = ov_info(&decoder, -1)->channels;
  rate_ = int(ov_info(&decoder, -1)->rate);
  length_ = size_t(std::max<ogg_int64_t>(ov_pcm_total(&decoder, -1), 0));
}

Vorbis::~Vorbis() { ov_clear(&file_->decoder); }

void Vorbis::seek(float seconds) { ov_pcm_seek(&file_->decoder, ogg_int64_t(double(seconds) * rate_)); }

std::vector<int16_t> Vorbis::read(size_t samples, bool loops) {
  std::vector<int16_t> piece(samples * size_t(channels_));
  size_t done = 0;
  const size_t size = piece.size() * sizeof piece[0];
  for (int silentRounds = 0; done < size && silentRounds < 2;) {
    const int room = int(std::min<size_t>(size - done, 1 << 16));
    int section;
    const long count = ov_read(&file_->decoder, reinterpret_cast<char*>(piece.data()) + done, room, 0, 2, 1, &section);
    if (count > 0) {
      done += size_t(count);
      silentRounds = 0;
    } else if (count == 0 && loops) {
      ov_pcm_seek(&file_->decoder, 0);
      ++silentRounds;
    } else if (count != OV_HOLE) {
      break;
    }
  }
  piece.resize(done / sizeof piece[0]);
  return piece;
}
