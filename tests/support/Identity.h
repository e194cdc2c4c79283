#pragma once

#include <gtest/gtest.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <string>

namespace test {

// A server's key, and the certificate by which it proves who it is. Nobody else has signed it.
class Identity {
 public:
  // For names such as "IP:127.0.0.1,DNS:localhost". Takes the key over.
  explicit Identity(const std::string& names, EVP_PKEY* key = EVP_EC_gen("P-256")) : Key(key, &EVP_PKEY_free) {
    X509* const certificate = Certificate.get();
    X509_set_version(certificate, 2);
    ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
    X509_gmtime_adj(X509_getm_notBefore(certificate), -60);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_NAME* const name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("test"), -1, -1, 0);
    X509_set_issuer_name(certificate, name);
    X509_set_pubkey(certificate, Key.get());
    X509_EXTENSION* const extension = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, names.c_str());
    X509_add_ext(certificate, extension, -1);
    X509_EXTENSION_free(extension);
    X509_sign(certificate, Key.get(), EVP_sha256());

    PEM_write_X509(Open(CertificateFile()).get(), certificate);
    PEM_write_PrivateKey(Open(KeyFile()).get(), Key.get(), nullptr, nullptr, 0, nullptr, nullptr);
  }
  ~Identity() { std::filesystem::remove_all(_folder); }

  std::string CertificateFile() const { return _folder + "certificate"; }
  std::string KeyFile() const { return _folder + "key"; }

  // The realtime links of this process, and of those that it starts, trust nobody else from now on.
  void TrustAlone() const {
    // The name that OpenSSL looks for.
    char link[sizeof "01234567.0"];
    std::snprintf(link, sizeof link, "%08lx.0", X509_subject_name_hash(Certificate.get()));
    std::filesystem::create_symlink("certificate", _folder + link);
    setenv("SSL_CERT_DIR", _folder.c_str(), 1);
  }

  const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> Key;
  const std::unique_ptr<X509, decltype(&X509_free)> Certificate{X509_new(), &X509_free};

 private:
  static std::unique_ptr<std::FILE, decltype(&std::fclose)> Open(const std::string& path) {
    return {std::fopen(path.c_str(), "w"), &std::fclose};
  }

  static std::string MakeFolder() {
    std::string folder = testing::TempDir() + "identityXXXXXX";
    EXPECT_NE(mkdtemp(folder.data()), nullptr);
    return folder + "/";
  }

  const std::string _folder = MakeFolder();
};

}  // namespace test
