// Writes two files: a self-signed certificate for a server's name, and its private key.
#pragma once
#include <openssl/pem.h>
#include <openssl/x509.h>

#include <memory>

struct CertificateFiles {
  std::filesystem::path certificate, key;

  CertificateFiles(const std::filesystem::path& folder, const std::string& name, int seconds = 3600)
      : certificate(folder / (name + ".crt")), key(folder / (name + ".key")) {
    const std::unique_ptr<EVP_PKEY, void (*)(EVP_PKEY*)> secret(EVP_EC_gen("P-256"), EVP_PKEY_free);
    const std::unique_ptr<X509, void (*)(X509*)> made(X509_new(), X509_free);
    X509_gmtime_adj(X509_getm_notBefore(made.get()), -60);
    X509_gmtime_adj(X509_getm_notAfter(made.get()), seconds);
    X509_set_pubkey(made.get(), secret.get());
    X509_NAME* const subject = X509_get_subject_name(made.get());
    X509_NAME_add_entry_by_txt(subject, "CN", MBSTRING_ASC, reinterpret_cast<const uint8_t*>(name.c_str()), -1, -1, 0);
    X509_set_issuer_name(made.get(), subject);
    X509_sign(made.get(), secret.get(), EVP_sha256());
    using File = std::unique_ptr<FILE, int (*)(FILE*)>;
    PEM_write_X509(File(fopen(certificate.c_str(), "w"), fclose).get(), made.get());
    PEM_write_PrivateKey(File(fopen(key.c_str(), "w"), fclose).get(), secret.get(), nullptr, nullptr, 0, nullptr, nullptr);
  }
};
