#!/usr/bin/env python3
"""Answers vehicle codes on this machine. The first digit says how: 1 good, 2 good once, 3 expired, 4 too many, 5 for a
newer game, 6 half an answer; all others are wrong."""
import http.server
import json
import time
import urllib.parse

seen = set()


def answer(code):
    now = int(time.time() * 1000)
    good = {"ok": True, "id": "jeep-" + code, "name": "Jeep", "type": "car", "validUntil": now + 3600_000}
    once = {"ok": False, "error": "invalid"} if code in seen else good
    seen.add(code)
    errors = {"3": "expired", "4": "rate_limited", "5": "update_required"}
    reply = {"1": good, "2": once}.get(code[:1], {"ok": False, "error": errors.get(code[:1], "invalid")})
    body = json.dumps({**reply, "serverTime": now}).encode()
    return (429 if code[:1] == "4" else 200), body[:30] if code[:1] == "6" else body


class Handler(http.server.BaseHTTPRequestHandler):
    def do_GET(self):
        query = urllib.parse.parse_qs(urllib.parse.urlparse(self.path).query)
        status, body = answer(query.get("code", [""])[0])
        self.send_response(status)
        self.send_header("Content-Type", "application/json")
        self.send_header("Content-Length", str(len(body)))
        self.end_headers()
        self.wfile.write(body)

    def log_message(self, *_):
        pass


server = http.server.HTTPServer(("127.0.0.1", 0), Handler)
print(f"http://127.0.0.1:{server.server_port}", flush=True)
server.serve_forever()
