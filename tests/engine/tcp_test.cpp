#include "engine/tcp.h"

#include <gtest/gtest.h>

#include <asio.hpp>
#include <thread>

namespace {

using Socket = asio::ip::tcp::socket;

struct Tcp : testing::Test {
  asio::io_context context;
  asio::ip::tcp::acceptor server{context, {asio::ip::address_v4::loopback(), 0}};
  int port = server.local_endpoint().port();
  std::string events;  // events in the order in which they happened
  tcp::Connection connection;

  void SetUp() override {
    connection.onConnected = [&] { events += "connected "; };
    connection.onClosed = [&] { events += "closed "; };
    connection.onError = [&](const std::error_code& error) {
      events += error == std::errc::not_connected ? "not connected " : "error ";
    };
    connection.onData = [&](std::string_view bytes) { events += bytes; };
  }

  void expect(const std::string& text) {
    for (int i = 0; i < 2000 && events.size() < text.size(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      tcp::pump();
    }
    EXPECT_EQ(events, text);
    events.clear();
  }
};

}  // namespace

TEST_F(Tcp, SendsReceivesAndReconnects) {
  for (int round = 0; round < 2; ++round) {
    connection.connect("127.0.0.1", port);
    connection.connect("127.0.0.1", port);  // ignored while a connection attempt is running
    Socket peer = server.accept();
    expect("connected ");
    EXPECT_TRUE(connection.connected());
    std::string large(1 << 20, 'x');
    connection.send("first ");
    connection.send(large);
    std::string received(6 + large.size(), '\0');
    asio::read(peer, asio::buffer(received));
    EXPECT_EQ(received, "first " + large);
    asio::write(peer, asio::buffer("answer ", 7));
    peer.close();
    expect("answer closed ");  // data sent before the close still arrives
    EXPECT_FALSE(connection.connected());
  }
}

TEST_F(Tcp, ReportsFailureOnlyAfterSending) {
  connection.connect("", port);
  connection.connect("localhost", port);
  connection.connect("127.0.0.1", 0);
  server.close();
  connection.connect("127.0.0.1", port);
  connection.send("lost");
  expect("not connected ");
  EXPECT_FALSE(connection.connected());
}

TEST_F(Tcp, NoCallbacksAfterClosing) {
  connection.connect("127.0.0.1", port);
  Socket peer = server.accept();
  expect("connected ");
  asio::write(peer, asio::buffer("late", 4));
  connection.onData = [&](std::string_view) { connection.close(); };
  asio::error_code end;
  char byte;
  for (int i = 0; i < 2000 && connection.connected(); ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    tcp::pump();
  }
  asio::read(peer, asio::buffer(&byte, 1), end);
  EXPECT_EQ(end, asio::error::eof);
  tcp::pump();
  EXPECT_EQ(events, "");
}

TEST_F(Tcp, HandlerErrorDoesNotBreakConnection) {
  connection.onConnected = [] { throw std::runtime_error("out of range"); };
  int reports = 0;
  auto before = logs::setSink([&](logs::Level, std::string_view) { ++reports; });
  connection.connect("127.0.0.1", port);
  server.accept().close();
  expect("closed ");
  logs::setSink(before);
  EXPECT_EQ(reports, 1);
}
