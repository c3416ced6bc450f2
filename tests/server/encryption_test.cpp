#include <gtest/gtest.h>

#include <thread>

#include "engine/files.h"
#include "engine/format.h"
#include "engine/tcp.h"
#include "game.h"
#include "server/socket.h"
#include "tests/certificate.h"
#include "wire/envelope.h"
#include "wire/owner.h"

namespace {

// Makes this machine trust both certificates, from the first encrypted connection on.
struct Trusted {
  const files::Path folder = std::filesystem::temp_directory_path() / "trusted";
  const bool made = create_directories(folder);
  const CertificateFiles first{folder, "first.test"}, second{folder, "second.test"};
  Trusted() {
    files::write(folder / "all", files::read(first.certificate) + files::read(second.certificate));
    setenv("SSL_CERT_FILE", (folder / "all").c_str(), 1);
  }
};

struct Encryption : testing::Test {
  static const Trusted& trusted() {
    static const Trusted all;
    return all;
  }
  const CertificateFiles &first = trusted().first, &second = trusted().second;
  const files::Path folder = std::filesystem::temp_directory_path() / "encryption";
  std::string lines;
  mutable std::mutex writing;  // guards `lines`, which the server's threads write
  std::optional<server::Server> server;

  void SetUp() override {
    writeTables(folder / "data");
    files::write(folder / "patch/large", std::string(3 << 20, 'x') + "end");
    use(first.certificate, first.key);
    server.emplace(
        server::Options{.data = folder, .content = folder, .certificate = folder / "certificate", .key = folder / "key"});
    logs::resetErrorOnce();
    logs::setSink([this](logs::Level, std::string_view line) {
      const std::lock_guard lock(writing);
      lines.append(line).append("\n");
    });
  }
  void TearDown() override {
    server.reset();
    logs::setSink({});
    remove_all(folder);
  }

  std::string logged() const {
    const std::lock_guard lock(writing);
    return lines;
  }

  void use(const files::Path& certificate, const files::Path& key) const {
    files::write(folder / "certificate", files::read(certificate));
    files::write(folder / "key", files::read(key));
  }

  // Sends a question as a game that expects the server to prove this name, and returns the answer. Without a name, the
  // connection isn't encrypted.
  std::string ask(const std::string& name, int port, const std::string& question, size_t length = 1) const {
    std::string received;
    bool ended = false;
    tcp::Connection connection;
    connection.onConnected = [&] { connection.send(question); };
    connection.onData = [&](std::string_view bytes) { received += bytes; };
    connection.onClosed = [&] { ended = true; };
    connection.connect(server->address(), port, name);
    const auto isRefused = [&] { return ended || logged().find("no encrypted connection") != std::string::npos; };
    for (int i = 0; i < 5000 && received.size() < length && !isRefused(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      tcp::pump();
    }
    return received;
  }
  std::string page(const std::string& name, const std::string& request = "GET /country HTTP/1.1\r\n\r\n",
                   size_t length = 1) const {
    const std::string url = server->url();
    return ask(name, parseInt(std::string_view(url).substr(url.rfind(':') + 1)), request, length);
  }
};

}  // namespace

TEST_F(Encryption, EncryptsEveryPort) {
  const std::string question = wire::commandFrame({.user = "u1", .text = "55,"});
  for (const int port : {9900, 9902, 9908}) {
    EXPECT_EQ(ask("first.test", port, question), wire::errorFrame(0)) << port;
    EXPECT_NE(ask("", port, question), wire::errorFrame(0)) << port;
  }
  EXPECT_TRUE(page("first.test", "GET /patch/large HTTP/1.1\r\n\r\n", 3 << 20).ends_with("end"));
  EXPECT_EQ(logged(), "");
  EXPECT_EQ(ask("second.test", 9900, question), "") << "must not answer, as the server has no certificate for this name";
  EXPECT_NE(logged().find("second.test: certificate verify failed"), std::string::npos) << logged();
}

TEST_F(Encryption, AcceptsTheNameInTheCertificate) {
  for (const auto& [name, answer] :
       {std::pair("first.test", "1,True|"), std::pair("second.test", "SVR_TEXT_OTHERADDRESS")}) {
    const std::string form = wire::writeForm(
        {{"User", "u1"}, {"type", "1"}, {"version", wire::version}, {"signature", wire::signedFor(name, "their secret")}});
    const std::string received =
        page("first.test", formatText("POST /Server.aspx HTTP/1.1\r\nContent-Length: {0}\r\n\r\n{1}", form.size(), form));
    EXPECT_NE(received.find(answer), received.npos) << name << received;
  }
}

TEST_F(Encryption, ReloadsARenewedCertificate) {
  use(second.certificate, first.key);  // the key file isn't replaced yet
  EXPECT_TRUE(page("first.test").starts_with("HTTP/1.1 200"));
  EXPECT_NE(logged().find("still using the old certificate"), std::string::npos) << logged();
  use(second.certificate, second.key);
  EXPECT_TRUE(page("second.test").starts_with("HTTP/1.1 200"));
}

TEST_F(Encryption, LogsAnExpiredCertificate) {
  const CertificateFiles old(folder, "old.test", -1);
  use(old.certificate, old.key);
  EXPECT_EQ(page("first.test"), "");
  EXPECT_NE(logged().find("expired on 20"), std::string::npos) << logged();
}

TEST_F(Encryption, KeyUpdatesDoNotBlockOtherClients) {
  asio::io_context context;
  asio::ip::tcp::acceptor acceptor(context, {asio::ip::address_v4::loopback(), 0});
  server::OpenSocket game(context);
  game.connect(acceptor.local_endpoint());
  server::Certificate certificate(first.certificate, first.key);
  server::Socket socket(acceptor.accept(), &certificate);
  std::atomic<bool> connected = false;
  std::thread client([&] {
    const std::unique_ptr<SSL_CTX, server::SslDeleter> settings(SSL_CTX_new(TLS_client_method()));
    const std::unique_ptr<SSL, server::SslDeleter> tls(SSL_new(settings.get()));
    SSL_set_fd(tls.get(), game.native_handle());
    SSL_connect(tls.get());
    connected = true;
    for (int i = 0; i < 5; ++i) {
      SSL_key_update(tls.get(), SSL_KEY_UPDATE_NOT_REQUESTED);
      SSL_do_handshake(tls.get());
    }
    SSL_write(tls.get(), "hello", 5);
  });
  std::array<char, 100> bytes;
  server::Error error;
  while (!connected) socket.read_some(asio::buffer(bytes), error);
  client.join();
  int turns = 0;
  while (socket.read_some(asio::buffer(bytes), error) == 0 && error == asio::error::would_block) ++turns;
  EXPECT_GT(turns, 0);
  EXPECT_TRUE(std::string_view(bytes.data(), bytes.size()).starts_with("hello"));
}
