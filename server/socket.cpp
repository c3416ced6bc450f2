#include "socket.h"

#include <openssl/err.h>
#include <openssl/x509v3.h>

#include <csignal>

#include "engine/format.h"

namespace server {
namespace {

std::filesystem::file_time_type writtenAt(const std::filesystem::path& file) {
  Error error;
  const auto time = last_write_time(file, error);
  if (error) throw std::runtime_error("can't read " + file.string() + ": " + error.message());
  return time;
}

}  // namespace

std::string remoteAddress(const OpenSocket& socket) {
  Error error;
  const auto there = socket.remote_endpoint(error).address(), here = socket.local_endpoint(error).address();
  return error || there.is_loopback() || there == here ? "" : networkOf(there.to_string());
}

std::string networkOf(const std::string& address) {
  Error error;
  const auto known = asio::ip::make_address_v6(address, error);
  return error || known.is_v4_mapped() ? address : asio::ip::network_v6(known, 64).network().to_string();
}

Certificate::Certificate(Path chain, Path key) : chain(std::move(chain)), key(std::move(key)) {
  std::signal(SIGPIPE, SIG_IGN);  // OpenSSL may write to a closed connection
  reload();
  logIfExpired();
}

void Certificate::reload() {
  const std::array times{writtenAt(chain), writtenAt(key)};
  if (times == modified) return;
  ERR_clear_error();
  std::unique_ptr<SSL_CTX, SslDeleter> loaded(SSL_CTX_new(TLS_server_method()));
  SSL_CTX* const all = loaded.get();
  // Rejects keys with a password, which nobody could type.
  SSL_CTX_set_default_passwd_cb(all, [](char*, int, int, void*) { return -1; });
  if (SSL_CTX_use_certificate_chain_file(all, chain.c_str()) != 1 ||
      SSL_CTX_use_PrivateKey_file(all, key.c_str(), SSL_FILETYPE_PEM) != 1 || SSL_CTX_check_private_key(all) != 1)
    throw std::runtime_error("can't use the certificate " + chain.string() + " with the key " + key.string() + ": " +
                             ERR_error_string(ERR_get_error(), nullptr));
  SSL_CTX_set_min_proto_version(all, TLS1_2_VERSION);
  SSL_CTX_set1_groups_list(all, "X25519:P-256");  // the fastest ones
  SSL_CTX_set_options(all, SSL_OP_NO_RENEGOTIATION);
  SSL_CTX_set_session_cache_mode(all, SSL_SESS_CACHE_OFF);
  SSL_CTX_clear_mode(all, SSL_MODE_AUTO_RETRY);  // otherwise a client that only sends new keys could block the server
  SSL_CTX_set_mode(all, SSL_MODE_ENABLE_PARTIAL_WRITE | SSL_MODE_ACCEPT_MOVING_WRITE_BUFFER | SSL_MODE_RELEASE_BUFFERS);
  settings = std::move(loaded);
  modified = times;
}

// Logs an expired certificate. No game can connect then, and games ask players about their internet connection.
void Certificate::logIfExpired() const {
  const ASN1_TIME* const end = X509_get0_notAfter(SSL_CTX_get0_certificate(settings.get()));
  if (X509_cmp_current_time(end) > 0) return;
  std::tm day{};
  ASN1_TIME_to_tm(end, &day);
  logs::errorOnce(formatText("the certificate in {0} expired on {1}-{2:00}-{3:00}: no game can connect without a new one",
                             chain.string(), day.tm_year + 1900, day.tm_mon + 1, day.tm_mday));
}

std::unique_ptr<SSL, SslDeleter> Certificate::encrypt(OpenSocket& socket) {
  try {
    reload();
  } catch (const std::exception& error) {  // perhaps only one of the two files is new yet
    logs::errorOnce(std::string("still using the old certificate: ") + error.what());
  }
  logIfExpired();
  std::unique_ptr<SSL, SslDeleter> tls(SSL_new(settings.get()));
  if (!tls || SSL_set_fd(tls.get(), socket.native_handle()) != 1) throw std::bad_alloc();
  SSL_set_accept_state(tls.get());
  return tls;
}

bool Certificate::isValidFor(const std::string& name) const {
  return X509_check_host(SSL_CTX_get0_certificate(settings.get()), name.data(), name.size(), 0, nullptr) == 1;
}

Socket::Socket(OpenSocket socket, Certificate* certificate) : OpenSocket(std::move(socket)) {
  non_blocking(true);
  if (certificate) tls = certificate->encrypt(*this);
}

size_t Socket::read_some(asio::mutable_buffer to, Error& error) {
  if (!tls) return OpenSocket::read_some(asio::buffer(to), error);
  ERR_clear_error();
  return transferred(SSL_read(tls.get(), to.data(), int(to.size())), error);
}

size_t Socket::write(asio::const_buffer bytes, Error& error) {
  ERR_clear_error();
  return transferred(SSL_write(tls.get(), bytes.data(), int(bytes.size())), error);
}

size_t Socket::transferred(int size, Error& error) const {
  error = {};
  if (size > 0) return size_t(size);
  const int reason = SSL_get_error(tls.get(), size);
  const bool waits = reason == SSL_ERROR_WANT_READ || reason == SSL_ERROR_WANT_WRITE;
  error = waits ? Error(asio::error::would_block) : Error(asio::error::connection_aborted);
  return 0;
}

void Socket::close() {
  if (tls) SSL_shutdown(tls.get());  // tells the other end that nothing was cut off
  tls.reset();                       // before close(), because the next socket gets the same number
  Error ignored;
  shutdown(shutdown_both, ignored);
  OpenSocket::close(ignored);
}

}  // namespace server
