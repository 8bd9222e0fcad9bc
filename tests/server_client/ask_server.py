#!/usr/bin/env python3
"""Asks the local game server all that there is to ask, over HTTP and with a client that shares no code with it.

Usage: tests/server_client/ask_server.py [the program, or else that of ./play]
"""
import base64
import http.client
import json
import pathlib
import re
import socket
import subprocess
import sys
import tempfile
import urllib.parse

TOP = pathlib.Path(__file__).resolve().parents[2]
OK, INVALID, NOT_FOUND, EXISTS, DENIED, PRECONDITION, UNIMPLEMENTED, UNAUTHENTICATED = 0, 3, 5, 6, 7, 9, 12, 16
KEY = "Basic " + base64.b64encode(b"ombrik-local:").decode()
OPERATIONS = {
    name: (method, path, [key for key in query.split("&") if key], "ServerKey" in traits)
    for name, method, path, query, traits in re.findall(
        r'OPERATION\w*\((\w+),[^"]*"(\w+) ([^"?]*)\??([^"]*)"([^)]*)\)',
        (TOP / "server_client/Operations.inc").read_text())}

BOARD = "boss_killed_leaderboard"
LEVEL = {"collection": "PlayerData", "key": "Level", "value": "{}"}
ADDRESS = {"email": "Anna@Example.com", "password": "secret"}

# Who asks, for what, with which request, and what comes: the code of a refusal, or members that the answer has.
# "$anna" is her id, "$anna.token" her session, "$version" the one that was given out last.
CASES = [
    ("nobody", "Version", {}, {}),
    ("nobody", "Echo", {}, {"ips": ["127.0.0.1"]}),
    ("anna", "Readiness", {}, {}),
    ("anna", "CodeGenEcho", {"filled_string": "ä😀"}, {"filled_string": "ä😀"}),

    # Signing in, and who else may.
    ("nobody", "AuthenticateDevice", {"id": ""}, INVALID),
    ("nobody", "AuthenticateDevice", {"id": 7}, INVALID),
    ("nobody", "AuthenticateDevice", None, INVALID),
    ("nobody", "AuthenticateDevice", {"id": "new", "create": "false"}, NOT_FOUND),
    ("nobody", "AuthenticateDevice", {"id": "anna", "create": "false"}, {"user_id": "$anna", "created": False}),
    ("nobody", "SessionRefresh", {"token": "$anna.token"}, {"user_id": "$anna"}),
    ("nobody", "SessionRefresh", {"token": "$anna.token."}, UNAUTHENTICATED),
    ("anna", "LinkEmail", {"email": "anna@example.com"}, INVALID),
    ("anna", "LinkEmail", ADDRESS, {}),
    ("ben", "LinkEmail", {"email": "ANNA@example.com", "password": "mine"}, EXISTS),
    ("nobody", "AuthenticateEmail", {"email": "anna@example.COM", "password": "secret"}, {"user_id": "$anna"}),
    ("nobody", "AuthenticateEmail", {"email": "anna@example.com", "password": "Secret"}, UNAUTHENTICATED),
    ("nobody", "AuthenticateEmail", {"email": "anna@example.com"}, UNAUTHENTICATED),
    ("anna", "GetAccount", {}, {"email": "anna@example.com"}),
    ("ben", "UnlinkEmail", ADDRESS, {}),
    ("anna", "UnlinkEmail", ADDRESS, {}),
    ("anna", "UnlinkDevice", {"id": "anna"}, PRECONDITION),

    # Stored objects.
    ("anna", "WriteStorageObjects", {"objects": [{**LEVEL, "version": ""}]}, {}),
    ("anna", "WriteStorageObjects", {"objects": [{**LEVEL, "version": ""}]}, INVALID),
    ("anna", "WriteStorageObjects", {"objects": [{**LEVEL, "version": "$version"}]}, {}),
    ("anna", "WriteStorageObjects", {"objects": [{**LEVEL, "version": "$version"}] * 2}, INVALID),
    ("anna", "WriteStorageObjects", {"objects": [LEVEL, {**LEVEL, "key": ""}]}, INVALID),
    ("anna", "WriteStorageObjects", {"objects": [LEVEL, None]}, INVALID),
    ("anna", "WriteStorageObjects", {"objects": [{**LEVEL, "value": {}}]}, INVALID),
    ("anna", "WriteStorageObjects", {"objects": LEVEL}, INVALID),
    ("anna", "WriteStorageObjects", {"object": [LEVEL]}, INVALID),
    ("anna", "WriteStorageObjects", {"objects": []}, {"acks": []}),
    ("anna", "ReadStorageObjects", {"object_ids": [{**LEVEL, "user_id": "$anna"}]}, {"version": "$version"}),
    ("ben", "ReadStorageObjects", {"object_ids": [{**LEVEL, "user_id": "$anna"}]}, DENIED),
    ("ben", "ReadStorageObjects", {"object_ids": [LEVEL]}, {"objects": []}),
    ("ben", "ReadStorageObjects", {"object_ids": "PlayerData"}, INVALID),
    ("ben", "DeleteStorageObjects", {"object_ids": [{**LEVEL, "user_id": "$anna"}]}, {}),
    ("ben", "DeleteStorageObjects", {"object_ids": LEVEL}, INVALID),
    ("ben", "CreateAccountTemplateDebug", {"template_name": "t", "user_id": "$anna"}, DENIED),
    ("ben", "RestoreAccountTemplateDebug", {"template_id": "t", "destination_user_id": "$anna"}, DENIED),
    ("ben", "RestoreAccountTemplateDebug", {"template_id": "t", "destination_user_id": "$ben"}, NOT_FOUND),
    ("ben", "MergeAccount", {"from_account_session_token": "$anna"}, INVALID),

    # Profiles and leaderboards.
    ("anna", "UpdatePlayerProfile", {"display_name": "Anna", "country_code": "GB_SCT"}, {"result": "SUCCESS"}),
    ("anna", "UpdatePlayerProfile", {"display_name": "\u3000"}, {"result": "INVALID_DISPLAY_NAME"}),
    ("anna", "UpdatePlayerProfile", {"country_code": "Atlantis"}, {"result": "INVALID_COUNTRY_CODE"}),
    ("anna", "UpdatePlayerProfile", {"display_name": ["Anna"]}, INVALID),
    ("anna", "UpdateAccount", {"display_name": " "}, INVALID),
    ("ben", "GetPlayerProfiles", {"user_ids": ["$anna", "nobody"]}, {"display_name": "Anna"}),
    ("anna", "WriteLeaderboardRecord", {"leaderboard_id": BOARD, "score": 1000}, {"rank": 1, "score": 1000}),
    ("anna", "WriteLeaderboardRecord", {"leaderboard_id": BOARD, "score": 2**31}, INVALID),
    ("anna", "WriteLeaderboardRecord", {"leaderboard_id": BOARD, "score": "many"}, INVALID),
    ("ben", "ListLeaderboardRecords", {"leaderboard_id": BOARD, "limit": 1, "offset": 0}, {"owner_id": "$anna"}),
    ("ben", "ListLeaderboardRecords", {"leaderboard_id": BOARD, "limit": 2**31}, INVALID),
    ("ben", "ListLeaderboardRecords", {"leaderboard_id": BOARD, "limit": "+5"}, INVALID),
    ("ben", "ListLeaderboardRecords", {"leaderboard_id": BOARD, "limit": " 5"}, INVALID),
    ("ben", "ListLeaderboardRecords", {"leaderboard_id": BOARD, "limit": -1, "offset": -1}, {"records": []}),
    ("ben", "ListLeaderboardRecords", {"leaderboard_id": "/../?&="}, {"total": 0}),
    ("ben", "ListLeaderboardPlayerDataRecordsAroundOwner", {"leaderboard_id": BOARD, "owner_id": "$anna", "limit": 1},
     {"position_in_ranking": 1}),
    ("ben", "DeleteLeaderboardRecord", {"leaderboard_id": BOARD}, {}),

    # The rest that it has.
    ("anna", "FeatureInstanceList", {}, {"state": "RUNNING"}),
    ("anna", "OmbrikBattlePassGetConfigs", {"instance_ids": ["season-1", "nonsense"]}, {"version": "1"}),
    ("anna", "OmbrikBattlePassGetConfigs", {"instance_ids": "season-1"}, INVALID),
    ("anna", "AssociateTeskerId", {"id": "a/b?c"}, {"tesker_ids": ["a/b?c"]}),
    ("anna", "UnlinkTeskerId", {"id": "a/b?c"}, {"tesker_ids": []}),
    ("anna", "UpdateCheck", {"platform": "ANDROID"}, {"action": "NONE"}),
    ("anna", "Sleep", {"duration": 2**31 - 1}, UNIMPLEMENTED),

    # The account that stays has its own data; the other one is gone.
    ("ben", "MergeAccount", {"from_account_session_token": "$carl.token"}, {"id": "$ben"}),
    ("carl", "GetAccount", {}, UNAUTHENTICATED),
    ("nobody", "AuthenticateDevice", {"id": "carl"}, {"user_id": "$ben"}),
    ("ben", "DeleteAccount", {}, {}),
    ("ben", "GetAccount", {}, UNAUTHENTICATED),
]


class Server:
    def __init__(self, port):
        self.port = port
        self.known = {}  # what "$name" stands for
        self.problems = 0

    def send(self, method, target, authorization, body):
        """The code of the answer and the answer itself."""
        connection = http.client.HTTPConnection("127.0.0.1", self.port, timeout=20)
        connection.request(method, target, body, {"Authorization": authorization} if authorization else {})
        response = connection.getresponse()
        answer = json.loads(response.read())
        if response.status == 200:
            return OK, answer
        return answer["code"], answer

    def ask(self, who, operation, request, authorization=None):
        method, path, query, by_key = OPERATIONS[operation]
        if authorization is None:
            authorization = KEY if by_key else "Bearer " + self.known.get(f"${who}.token", "")
        fields = {key: self.fill(value) for key, value in (request or {}).items()}
        names = re.findall(r"{(\w+)}", path)
        for name in names:
            path = path.replace(f"{{{name}}}", urllib.parse.quote(str(fields.get(name, "x")), safe=""))
        pairs = [(key, fields.pop(key)) for key in query if key in fields]
        target = path + ("?" + urllib.parse.urlencode(pairs) if pairs else "")
        has_body = method in ("POST", "PUT") and not names
        return self.send(method, target, authorization, json.dumps(request and fields) if has_body else None)

    def fill(self, value):
        if isinstance(value, str):
            return self.known.get(value, value)
        if isinstance(value, list):
            return [self.fill(each) for each in value]
        return {key: self.fill(each) for key, each in value.items()} if isinstance(value, dict) else value

    def sign_in(self, name):
        _, session = self.ask("nobody", "AuthenticateDevice", {"id": name})
        self.known.update({"$" + name: session["user_id"], f"${name}.token": session["token"]})

    def expect(self, what, is_so, found):
        if not is_so:
            self.problems += 1
            print(f"{what}\n    but found {found}")

    def check(self, who, operation, request, expected):
        code, answer = self.ask(who, operation, request)
        if isinstance(expected, int):
            self.expect(f"{who} {operation} {request} is refused with {expected}", code == expected, (code, answer))
            return
        text = json.dumps(answer, sort_keys=True)
        members = [json.dumps({key: self.fill(value)})[1:-1] for key, value in expected.items()]
        self.expect(f"{who} {operation} {request} gives {expected}",
                    code == OK and all(member in text for member in members), (code, answer))
        for version in re.findall(r'"version": "([^"]{36})"', text):
            self.known["$version"] = version

    def players(self):
        """All that the server keeps of two players."""
        return [self.ask(who, operation, request)
                for who in ("anna", "ben")
                for operation, request in (("GetAccount", {}), ("GetPlayerProfile", {}),
                                           ("ReadStorageObjects", {"object_ids": [LEVEL]}),
                                           ("ListLeaderboardRecords", {"leaderboard_id": BOARD}))]

    def check_refusals(self):
        """No operation falls over a wrong request, and what is refused changes nothing."""
        before = self.players()
        for name, (method, path, _, by_key) in OPERATIONS.items():
            for authorization in ("", "Bearer ", "Bearer a.b.c", "Basic " + "x" * 9000, KEY if not by_key else "x"):
                code, answer = self.ask("nobody", name, {}, authorization)
                self.expect(f"{name} is for players only", code in (UNAUTHENTICATED, UNIMPLEMENTED) or
                            name in ("Readiness", "ServerTime"), (code, answer))
            authorization = KEY if by_key else "Bearer " + self.known["$anna.token"]
            for body in (b"", b"{", b"[1]", b"7", b'"text"', b"[" * 100000, b"\xff\x00", b'{"id": {"a": []}}'):
                if method in ("POST", "PUT") and "{" not in path and name != "DeleteAccount":
                    code, answer = self.send(method, path, authorization, body)
                    self.expect(f"{name} stands {body[:20]}", code in (OK, INVALID, NOT_FOUND, DENIED, UNIMPLEMENTED,
                                                                      PRECONDITION, UNAUTHENTICATED), (code, answer))
        self.expect("wrong requests change nothing", self.players() == before, self.players())


def main():
    program = sys.argv[1] if len(sys.argv) > 1 else TOP / "build/play/ombrik"
    with socket.create_server(("127.0.0.1", 0)) as free:
        port = free.getsockname()[1]
    with tempfile.TemporaryDirectory() as data:
        process = subprocess.Popen([program, "--serve", str(port), "--data", data], stdout=subprocess.PIPE, text=True)
        try:
            print(process.stdout.readline(), end="")
            server = Server(port)
            for name in ("anna", "ben", "carl"):
                server.sign_in(name)
            server.check_refusals()
            for case in CASES:
                server.check(*case)
        finally:
            process.kill()
            process.wait()
    print(f"{len(OPERATIONS)} operations, {len(CASES)} cases, {server.problems} problems")
    sys.exit(server.problems > 0)


if __name__ == "__main__":
    main()
