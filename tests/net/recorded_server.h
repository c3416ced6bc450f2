// An HTTP server that answers each form with the exact text that the test supplies.
#pragma once
#include <asio.hpp>
#include <thread>

#include "wire/http_text.h"

class RecordedServer {
 public:
  // Returns the answer; an empty one closes the connection early.
  using Answer = std::function<std::string(const wire::Form& form)>;
  explicit RecordedServer(Answer answer) : thread([this, answer] { serve(answer); }) {}
  ~RecordedServer() {
    stopping = true;
    asio::ip::tcp::socket(context).connect(acceptor.local_endpoint());  // wakes up the server's thread
    thread.join();
  }
  std::string url() const { return "http://127.0.0.1:" + std::to_string(acceptor.local_endpoint().port()); }
  std::vector<std::string> bodies() {
    std::lock_guard lock(mutex);
    return received;
  }

 private:
  void serve(const Answer& answer) {
    while (true) {
      asio::ip::tcp::socket socket = acceptor.accept();
      if (stopping) return;
      std::string request;
      asio::error_code gone;
      const size_t head = asio::read_until(socket, asio::dynamic_buffer(request), "\r\n\r\n", gone);
      if (gone) continue;
      const size_t size = size_t(std::atoi(request.c_str() + request.find("Content-Length: ") + 16));
      if (request.size() < head + size)
        asio::read(socket, asio::dynamic_buffer(request), asio::transfer_exactly(head + size - request.size()));
      const std::string body = request.substr(head);
      {
        std::lock_guard lock(mutex);
        received.push_back(body);
      }
      const std::string text = answer(wire::readForm(body));
      const std::string length = std::to_string(text.empty() ? 100 : text.size());
      asio::write(socket,
                  asio::buffer("HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: " + length + "\r\n\r\n" + text),
                  gone);
    }
  }

  asio::io_context context;
  asio::ip::tcp::acceptor acceptor{context, {asio::ip::address_v4::loopback(), 0}};
  std::atomic<bool> stopping = false;
  std::mutex mutex;
  std::vector<std::string> received;
  std::thread thread;
};
