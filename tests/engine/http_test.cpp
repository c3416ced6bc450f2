#include "engine/http.h"

#include <dlfcn.h>
#include <gtest/gtest.h>

#include <asio.hpp>
#include <asio/ssl.hpp>
#include <thread>

#include "engine/bundles.h"
#include "tests/certificate.h"

using asio::ip::tcp;

// Simulates a name server that doesn't answer.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** found) {
  if (name == std::string_view("unanswered.test")) {
    std::this_thread::sleep_for(std::chrono::seconds(2));
    return EAI_AGAIN;
  }
  static const auto real = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  return real(name, service, hints, found);
}

namespace {

// Answers each request with the next prepared answer, and stores the last request.
class Server {
 public:
  explicit Server(std::vector<std::string> answers) : thread([this, answers] { serve(answers); }) {}
  ~Server() {
    stopping = true;
    tcp::socket(context).connect(acceptor.local_endpoint());  // wakes up the server's thread
    thread.join();
  }
  std::string address() const { return "http://127.0.0.1:" + std::to_string(acceptor.local_endpoint().port()) + "/page"; }
  std::string received;

 private:
  void serve(const std::vector<std::string>& answers) {
    for (size_t next = 0; next <= answers.size();) {
      tcp::socket socket = acceptor.accept();
      if (stopping) return;
      std::string request;
      asio::error_code gone;
      size_t head = asio::read_until(socket, asio::dynamic_buffer(request), "\r\n\r\n", gone);
      if (gone) continue;
      size_t length = request.find("Content-Length: ");
      size_t size = length == request.npos ? 0 : size_t(std::atoi(request.c_str() + length + 16));
      if (request.size() < head + size)
        asio::read(socket, asio::dynamic_buffer(request), asio::transfer_exactly(head + size - request.size()));
      received = request;
      asio::write(socket, asio::buffer(answers.at(next++)));
    }
  }
  asio::io_context context;
  tcp::acceptor acceptor{context, tcp::endpoint(asio::ip::address_v4::loopback(), 0)};
  std::atomic<bool> stopping = false;
  std::thread thread;
};

std::string answer(const std::string& status, const std::string& body) {
  return "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\nConnection: close\r\n\r\n" +
         body;
}

void finish(const http::Request& request) {
  for (int i = 0; i < 5000 && !request.done(); ++i) {
    http::pump();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_TRUE(request.done());
}

struct Folder {
  Folder() {
    remove_all(path);
    create_directories(path);
    files::setDataFolder(path);
  }
  files::Path path = std::filesystem::temp_directory_path() / "glimmerton-http-test";
};

}  // namespace

TEST(Http, PostsFormAndReadsAnswer) {
  Server server({answer("200 OK", "13,1|gold$")});
  http::Request request = http::post(server.address(), "type=13&data=5%2C1");
  EXPECT_FALSE(request.done());
  finish(request);
  EXPECT_TRUE(request.ok());
  EXPECT_EQ(request.text(), "13,1|gold$");
  EXPECT_TRUE(server.received.starts_with("POST /page"));
  EXPECT_TRUE(server.received.ends_with("\r\n\r\ntype=13&data=5%2C1"));
  EXPECT_NE(server.received.find("application/x-www-form-urlencoded"), std::string::npos);
  EXPECT_EQ(http::running(), 0);
}

// The certificate has the right name, but is self-signed.
TEST(Http, RefusesUntrustedCertificate) {
  const Folder folder;
  const CertificateFiles files(folder.path, "localhost");
  asio::ssl::context tls(asio::ssl::context::tls_server);
  tls.use_certificate_chain_file(files.certificate);
  tls.use_private_key_file(files.key, asio::ssl::context::pem);

  asio::io_context context;
  tcp::acceptor acceptor(context, tcp::endpoint(asio::ip::address_v4::loopback(), 0));
  std::string received;
  std::thread server([&] {
    asio::ssl::stream<tcp::socket> stream(acceptor.accept(), tls);
    asio::error_code refused;
    stream.handshake(asio::ssl::stream_base::server, refused);
    if (!refused) asio::read(stream, asio::dynamic_buffer(received), refused);
  });
  http::Request request =
      http::post("https://localhost:" + std::to_string(acceptor.local_endpoint().port()), "authkey=secret");
  finish(request);
  server.join();
  EXPECT_TRUE(request.noConnection());
  EXPECT_NE(request.error().find("certificate"), std::string::npos) << request.error();
  EXPECT_EQ(received, "");
}

TEST(Http, FindsHostNameToVerify) {
  const struct {
    const char *address, *name;
  } cases[] = {{"https://play.test", "play.test"},
               {"HTTPS://play.test:8800/x:y", "play.test"},
               {"https://[::1]:8800", "::1"},
               {"https://10.0.0.1:8800", "10.0.0.1"},
               {"https://10.0.0.1:8800@play.test/", "play.test"},
               {"http://play.test:8800", ""},
               {"play.test:8800", ""},
               {"", ""}};
  for (const auto& [address, name] : cases) EXPECT_EQ(http::certificateHost(address), name) << address;
}

TEST(Http, DistinguishesNoConnectionFromErrorStatus) {
  std::string address;
  {
    Server server({answer("500 Oh no", "sorry"), "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\ncut o"});
    address = server.address();
    http::Request refused = http::get(address);
    finish(refused);
    EXPECT_FALSE(refused.ok() || refused.noConnection());
    EXPECT_EQ(refused.status(), 500);
    http::Request broken = http::get(address);
    finish(broken);
    EXPECT_TRUE(broken.noConnection());
  }
  for (const std::string& nobody : {address, std::string("file:///etc/passwd"), std::string()}) {
    http::Request request = http::get(nobody);
    finish(request);
    EXPECT_TRUE(request.noConnection() && !request.ok()) << nobody;
  }
}

TEST(Http, DroppedRequestIsCancelled) {
  Server server({answer("200 OK", "late")});
  http::Request request = http::get(server.address());
  http::pump();
  request = {};
  EXPECT_EQ(http::running(), 0);
  EXPECT_TRUE(request.done() && !request.ok());
}

TEST(Http, DoesNotResendCancelledRequests) {
  asio::io_context context;
  tcp::acceptor acceptor(context, tcp::endpoint(asio::ip::address_v4::loopback(), 0));
  http::Request request =
      http::post("http://127.0.0.1:" + std::to_string(acceptor.local_endpoint().port()), "type=13&data=11");
  http::pump();
  tcp::socket socket = acceptor.accept();
  while (socket.available() == 0) http::pump();
  request = {};
  std::string received;
  asio::error_code end;
  asio::read(socket, asio::dynamic_buffer(received), end);
  EXPECT_EQ(end, asio::error::connection_reset)
      << "the connection must be reset, because a normal close would still send the request later";
}

TEST(Http, CancellingDoesNotWaitForDns) {
  http::Request request = http::get("http://unanswered.test");
  http::pump();
  const auto before = std::chrono::steady_clock::now();
  request = {};
  EXPECT_LT(std::chrono::steady_clock::now() - before, std::chrono::seconds(1));
}

TEST(Bundles, AreOnlyCachedWhenComplete) {
  Folder folder;
  Bundle::write(folder.path / "made", {{"Coin", "ring"}, {"dice/Roll", std::string("\0\1", 2)}, {"empty", ""}});
  std::string content = files::read(folder.path / "made");
  Hash hash = Hash::of(content);
  Server server({answer("200 OK", content.substr(1)), answer("404 Not Found", content), answer("200 OK", content)});
  for (bool good : {false, false, true}) {
    http::Request request = bundles::download(server.address(), "sound/../x.assetbundle", hash);
    finish(request);
    EXPECT_EQ(request.ok(), good) << request.error();
    EXPECT_EQ(bundles::cached("sound/../x.assetbundle", hash), good);
  }
  Bundle bundle = bundles::open("sound/../x.assetbundle", hash);
  EXPECT_EQ(bundle.names(), (std::vector<std::string_view>{"Coin", "dice/Roll", "empty"}));
  EXPECT_EQ(bundle.read("coin"), "ring");
  EXPECT_EQ(bundle.read("Dice/roll"), std::string_view("\0\1", 2));
  EXPECT_EQ(bundle.read("empty"), "");
  EXPECT_FALSE(bundle.read("coins"));
}

TEST(Bundles, DownloadFailsIfCacheIsUnwritable) {
  Folder folder;
  files::write(files::cacheFolder(), "in the way");  // as on a full device, where the folder can't be created
  const http::Request request = bundles::download("http://127.0.0.1:1", "sound", Hash::of("1"));
  EXPECT_TRUE(request.done() && !request.ok() && !request.noConnection()) << request.error();
}

TEST(Bundles, DamagedBundlesAreDetected) {
  Folder folder;
  files::Path path = folder.path / "made";
  Bundle::write(path, {{"Coin", "ring"}});
  std::string content = files::read(path);
  Hash hash = Hash::of(content);
  files::Path cached = files::cacheFolder() / "bundles" / ("a+b." + hash.text());
  files::write(cached, content);
  EXPECT_TRUE(bundles::cached("a/b", hash));
  content.back() = 'k';
  files::write(cached, content);
  int reports = 0;
  auto before = logs::setSink([&](logs::Level, std::string_view) { ++reports; });
  EXPECT_FALSE(bundles::cached("a/b", hash));
  logs::setSink(before);
  EXPECT_EQ(reports, 1);
  EXPECT_FALSE(exists(cached));

  for (size_t size : {size_t(0), size_t(10), size_t(30), content.size() - 1}) {
    files::write(path, content.substr(0, size));
    EXPECT_THROW(Bundle{path}, std::runtime_error) << size;
  }
  EXPECT_THROW(Bundle::write(path, {{"Coin", ""}, {"coin", ""}}), std::runtime_error);
}

TEST(Bundles, UnlistedBundlesAreRemoved) {
  Folder folder;
  const Hash first = Hash::of("1"), second = Hash::of("2");
  const bundles::Listed all[] = {{"sound/dice", first}, {"sound/dice", second}, {"text/dice", first}, {"dice", first}};
  for (const auto& [name, hash, size] : all) {
    std::string file = name;
    std::ranges::replace(file, '/', '+');
    files::write(files::cacheFolder() / "bundles" / (file + "." + hash.text()), hash == first ? "1" : "2");
  }
  bundles::keepOnly({all[1], all[3], {"not/here", first}});
  for (size_t i = 0; i < std::size(all); ++i) EXPECT_EQ(bundles::cached(all[i].name, all[i].hash), i == 1 || i == 3) << i;
}
