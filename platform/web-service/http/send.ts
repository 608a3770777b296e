import type { ServerResponse } from "node:http";
import type { Refusal } from "./refusal.ts";

export function send(response: ServerResponse, status: number, type: string, text: string): void {
  response.writeHead(status, { "Content-Type": type, "Content-Length": Buffer.byteLength(text) });
  response.end(text);
}

export function sendJson(response: ServerResponse, status: number, data: unknown): void {
  send(response, status, "application/json", JSON.stringify(data ?? null));
}

export function sendPage(response: ServerResponse, html: string): void {
  send(response, 200, "text/html; charset=utf-8", html);
}

export function sendRefusal(response: ServerResponse, refusal: Refusal): void {
  sendJson(response, refusal.status, { detail: { code: refusal.code, msg: refusal.message } });
}
