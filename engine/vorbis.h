// Decodes Ogg Vorbis piece by piece.
#pragma once

class Vorbis {
 public:
  explicit Vorbis(std::string_view file);  // must stay in memory as long as this object; a damaged file is silent
  ~Vorbis();
  Vorbis(const Vorbis&) = delete;

  int channels() const { return channels_; }
  int rate() const { return rate_; }         // samples per second
  size_t length() const { return length_; }  // in samples

  void seek(float seconds);
  std::vector<int16_t> read(size_t samples, bool loops = false);  // the next samples of all channels; fewer at the end

 private:
  struct File;
  std::unique_ptr<File> file_;
  int channels_ = 0, rate_ = 0;
  size_t length_ = 0;
};
