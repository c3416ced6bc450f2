// fuzz_wire [seconds [seed]]: feeds damaged messages to all code that reads bytes from the network. Build it with
// SANITIZE=ON, so that it stops at the first fault. The same seed gives the same messages.
#include <cstdio>
#include <random>

#include "server/account.h"
#include "server/http.h"
#include "wire/envelope.h"
#include "wire/frame.h"
#include "wire/http_text.h"
#include "wire/received_texts.h"
#include "wire/text.h"

// Has the name and signature that libFuzzer calls; main below calls it in the same way. Only the
// readers in `strict` may throw: an exception from the others leaves this function and ends the
// run.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  const std::string bytes(reinterpret_cast<const char*>(data), size);
  wire::FrameReader frames;
  wire::ReceivedTexts texts;
  // The last byte picks where the input is cut, so the same bytes are cut at the same place each
  // time. With 10 bytes and a last byte of 57, the blocks have 7 and 3 bytes. Empty input would
  // divide by zero.
  const size_t cut = size ? data[size - 1] % size : 0;
  const std::string blocks[] = {bytes.substr(0, cut), bytes.substr(cut)};
  for (const std::string& block : blocks) {
    // The same reader gets both blocks, so a frame that spans the cut has to be put together
    // again.
    frames.add(block);
    while (auto frame = frames.next()) {
      texts.read(*frame);
      wire::readCommand(frame->payload);
    }
  }
  // From here on the readers get the bytes without a frame, so they are reached even if the damage
  // has broken the framing.
  wire::readCommand(bytes);
  for (uint16_t command : {5, 27}) texts.read({command, bytes});
  wire::unescape(bytes);
  // Writes what was just read, so that the writer also meets odd values.
  wire::writeAnswer(wire::readAnswer(bytes));
  // These throw if the bytes aren't a form, a request or an account.
  const std::function<void()> strict[] = {[&] { wire::readForm(bytes); },
                                          [&] {
                                            server::RequestReader requests;
                                            for (const std::string& block : blocks) {
                                              requests.add(block);
                                              while (requests.next()) {
                                              }
                                            }
                                          },
                                          [&] { server::writeAccount(server::readAccount("u1", bytes)); }};
  // Each reader has its own try, so one that throws doesn't keep the next from running. Other
  // exceptions, such as std::out_of_range, aren't caught and count as faults.
  for (const auto& read : strict) try {
      read();
    } catch (const std::runtime_error&) {
    }
  return 0;
}

int main(int argc, char** argv) {
  const double seconds = argc > 1 ? std::atof(argv[1]) : 10;
  // Used with % instead of a standard distribution, whose results may differ between libraries.
  std::mt19937 random(argc > 2 ? std::atoi(argv[2]) : 1);
  const std::string seeds[] = {
      wire::commandFrame({.user = "u1", .version = "10", .clientVersion = "1.0.26", .text = "109,1|1", .authKey = "key"}),
      wire::answerFrame("0*78,,$") + wire::answerFrame("12.4*3,u1,1|20|1$7,u1,1$"),
      wire::frame(27, "1*41,u1,3,$2*22"),
      wire::errorFrame(1),
      "13,True,3|2,2,12#7#5#34$0,0,98500$102,11,12#5$",
      "data=6%2C2%2C&type=13&User=u1",
      "POST /Server.aspx HTTP/1.1\r\nHost: a\r\nContent-Length: 7\r\n\r\ntype=12",
      server::writeAccount({"u1"})};
  const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
  size_t tries = 0;
  for (; std::chrono::steady_clock::now() < end; ++tries) {
    std::string bytes = seeds[random() % std::size(seeds)];
    // Counts down to 0 inclusive, so a message gets one to six changes.
    for (int changes = random() % 6; changes >= 0; --changes) {
      // May equal the size: insert, erase and substr accept that position, and the default case
      // checks for it.
      const size_t at = random() % (bytes.size() + 1);
      switch (random() % 5) {
        case 0: bytes.insert(at, 1, char(random())); break;
        case 1: bytes.erase(at, random() % 8); break;
        case 2: bytes.insert(at, seeds[random() % std::size(seeds)]); break;
        case 3: bytes += bytes.substr(at, random() % 40); break;
        // Replaces a byte or flips one of its bits: 'A' (65) with bit 1 flipped becomes 'C' (67).
        default:
          if (at < bytes.size()) bytes[at] = random() % 2 ? char(random()) : char(bytes[at] ^ (1 << random() % 8));
      }
    }
    LLVMFuzzerTestOneInput(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
  }
  std::printf("%zu damaged messages, no fault\n", tries);
}
