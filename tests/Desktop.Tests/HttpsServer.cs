/*
 * Puts LocalServices behind TLS on a loopback port, with a small HTTP/1.1 server built from a
 * TcpListener and SslStream. The constructor makes a certificate for localhost, writes it where
 * the data folder's games look for it, and starts the accept loop. Each connection then reads its
 * requests one after another, has the services answer them and writes the answers back.
 */
using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using System.Text;
using Quorvanta.Services;

namespace Quorvanta.Desktop.Tests;

/// <summary>Local services behind HTTPS, with a certificate that only the games of one data folder trust.</summary>
public sealed class HttpsServer : IDisposable
{
    /// <summary>
    /// Port 0 lets the system pick a free one, which is known after Start; Address is therefore
    /// built later.
    /// </summary>
    private readonly TcpListener _listener = new(IPAddress.Loopback, 0);
    private readonly LocalServices _services;
    private readonly X509Certificate2 _certificate;

    public HttpsServer(LocalServices services, string dataFolder)
    {
        _services = services;
        using var key = RSA.Create(2048);
        var names = new SubjectAlternativeNameBuilder();
        names.AddDnsName("localhost");
        var request = new CertificateRequest("CN=localhost", key, HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1);
        request.CertificateExtensions.Add(names.Build());
        // Valid from 1970 to 2070, so that the date on which a game runs hardly matters.
        _certificate = request.CreateSelfSigned(DateTimeOffset.UnixEpoch, DateTimeOffset.UnixEpoch.AddYears(100));
        File.WriteAllText(RealGame.TrustedCertificateOf(dataFolder), _certificate.ExportCertificatePem());

        _listener.Start();
        Address = $"https://localhost:{((IPEndPoint)_listener.LocalEndpoint).Port}";
        Task.Run(ServeAsync);
    }

    public string Address { get; }

    public void Dispose()
    {
        _listener.Dispose();
        _certificate.Dispose();
    }

    private async Task ServeAsync()
    {
        // Not awaited, so that an open connection does not hold up the next one. Disposing the
        // listener makes the accept throw, which ends the loop.
        while (true)
            _ = ServeAsync(await _listener.AcceptTcpClientAsync());
    }

    private async Task ServeAsync(TcpClient client)
    {
        using var connection = new SslStream(client.GetStream());
        await connection.AuthenticateAsServerAsync(_certificate);
        using var reader = new StreamReader(connection, Encoding.Latin1); // Each byte is one character.
        while (await reader.ReadLineAsync() is { Length: > 0 } firstLine)
        {
            var headers = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
            while (await reader.ReadLineAsync() is { Length: > 0 } line)
                headers[line.Split(": ", 2)[0]] = line.Split(": ", 2)[1];
            // The header counts bytes and this reads characters, which agree because of Latin-1;
            // GetBytes below restores the same bytes. Without the header the body is empty.
            char[] body = new char[int.Parse(headers.GetValueOrDefault("Content-Length", "0"))];
            await reader.ReadBlockAsync(body);

            string[] asked = firstLine.Split(' ');
            ServiceResponse answer = _services.Answer(new ServiceRequest(
                new HttpMethod(asked[0]), new Uri($"http://127.0.0.1{asked[1]}"), headers, Encoding.Latin1.GetBytes(body)));
            // The length tells the client where the answer ends, as the connection stays open for
            // another request.
            string head = $"HTTP/1.1 {(int)answer.Status} -\r\nContent-Length: {answer.Body.Length}\r\n\r\n";
            await connection.WriteAsync((byte[])[.. Encoding.Latin1.GetBytes(head), .. answer.Body]);
        }
    }
}
