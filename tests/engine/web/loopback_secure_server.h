/*
 * Answers a request over HTTPS with a redirect to a fixed address. The constructor puts a fresh
 * key and certificate into one TLS context, from which Serve makes a session for each connection
 * that LoopbackServer hands it on a thread of its own.
 */
#pragma once

#include "loopback_server.h"

#include <memory>
#include <openssl/ssl.h>
#include <stdexcept>

/// Speaks TLS, with a certificate that it has made itself, and redirects every request to one address.
class LoopbackSecureServer
{
public:
    explicit LoopbackSecureServer(std::string target) : m_target(std::move(target))
    {
        const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
        const std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), X509_free);
        // Valid from now on, for 3600 seconds.
        X509_gmtime_adj(X509_getm_notBefore(certificate.get()), 0);
        X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
        X509_set_pubkey(certificate.get(), key.get());
        X509_sign(certificate.get(), key.get(), EVP_sha256());
        if (SSL_CTX_use_certificate(m_context.get(), certificate.get()) != 1 ||
            SSL_CTX_use_PrivateKey(m_context.get(), key.get()) != 1)
            throw std::runtime_error("the server's certificate can't be made");
    }

    std::string Url() const { return "https://" + m_server.Host() + "/"; }

private:
    void Serve(Connection& connection) const
    {
        const std::unique_ptr<SSL, decltype(&SSL_free)> session(SSL_new(m_context.get()), SSL_free);
        SSL_set_fd(session.get(), connection.Socket());
        char request[4096];
        // The request's content doesn't matter: once the handshake is through, anything that
        // arrives gets the redirect.
        if (SSL_accept(session.get()) != 1 || SSL_read(session.get(), request, sizeof(request)) <= 0)
            return;
        const std::string answer =
            "HTTP/1.1 302 Found\r\nContent-Length: 0\r\nConnection: close\r\nLocation: " + m_target + "\r\n\r\n";
        SSL_write(session.get(), answer.data(), static_cast<int>(answer.size()));
    }

    std::string m_target;
    std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)> m_context{SSL_CTX_new(TLS_server_method()), SSL_CTX_free};
    // Last, because its threads use m_context and m_target: it starts after them, and its
    // destructor joins the threads before they go.
    LoopbackServer m_server{[this](Connection& connection) { Serve(connection); }};
};
