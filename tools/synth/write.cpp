/*
 * Saves audio as an Ogg Vorbis file and creates the directories it needs. The samples enter the
 * encoder in portions of up to 4096 per channel; it turns them into packets, which are gathered
 * into pages and written as pages fill up. Headers come first, and an empty portion closes the
 * stream.
 */
#include "write.h"

#include <vorbis/vorbisenc.h>

#include <fstream>

#include "play.h"

namespace synth {
namespace {

void encode(const Audio& audio, std::ofstream& file) {
  constexpr float quality = .3f;
  constexpr int serialNumber = 1;  // fixed, so that the same recipe gives the same file
  vorbis_info info;
  vorbis_info_init(&info);
  if (vorbis_encode_init_vbr(&info, audio.channels, sampleRate, quality)) throw std::runtime_error("no Vorbis encoder");
  vorbis_comment comment;
  vorbis_comment_init(&comment);
  vorbis_dsp_state state;
  vorbis_analysis_init(&state, &info);
  vorbis_block block;
  vorbis_block_init(&state, &block);
  ogg_stream_state stream;
  ogg_stream_init(&stream, serialNumber);
  ogg_page page;
  const auto writePage = [&] {
    file.write(reinterpret_cast<char*>(page.header), page.header_len);
    file.write(reinterpret_cast<char*>(page.body), page.body_len);
  };

  ogg_packet head[3];
  vorbis_analysis_headerout(&state, &comment, &head[0], &head[1], &head[2]);
  // The three header packets are flushed to pages before any audio is added, as Ogg Vorbis needs
  // the audio to begin on a new page.
  for (ogg_packet& packet : head) ogg_stream_packetin(&stream, &packet);
  while (ogg_stream_flush(&stream, &page)) writePage();

  const size_t channels = size_t(audio.channels), length = audio.samples.size() / channels;
  // The <= allows for the ending round: 5000 samples are passed as 4096, 904 and 0, and adding 1
  // after the 0 ends the loop.
  for (size_t done = 0; done <= length;) {
    const size_t count = std::min<size_t>(length - done, 4096);  // the last, empty block ends the stream
    float** buffer = vorbis_analysis_buffer(&state, 4096);
    // The channels' samples alternate in audio: in stereo, i = 5 goes to channel 1, sample 2.
    for (size_t i = 0; i < count * channels; ++i) buffer[i % channels][i / channels] = audio.samples[done * channels + i];
    vorbis_analysis_wrote(&state, int(count));
    done += count ? count : 1;
    while (vorbis_analysis_blockout(&state, &block) == 1) {
      vorbis_analysis(&block, nullptr);
      vorbis_bitrate_addblock(&block);
      for (ogg_packet packet; vorbis_bitrate_flushpacket(&state, &packet);) {
        ogg_stream_packetin(&stream, &packet);
        while (ogg_stream_pageout(&stream, &page)) writePage();
      }
    }
  }
  while (ogg_stream_flush(&stream, &page)) writePage();

  ogg_stream_clear(&stream);
  vorbis_block_clear(&block);
  vorbis_dsp_clear(&state);
  vorbis_comment_clear(&comment);
  vorbis_info_clear(&info);
}

}  // namespace

void write(const Audio& audio, const std::filesystem::path& path) {
  std::filesystem::create_directories(path.parent_path());
  std::ofstream file(path, std::ios::binary);
  encode(audio, file);
  // The stream remembers a failure to open or to write, so this one test covers both.
  if (!file.flush()) throw std::runtime_error(path.string() + " can't be written");
}

}  // namespace synth
