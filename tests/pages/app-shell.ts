// A phone app without a phone: it does what the test plans, and writes down what the page asked of it.
import type { AppBridge } from "../../src/core/app-bridge";
import { type AppShell, installApp } from "../../src/ui/phone-app/app-shell";
import "../../src/ui/styles/base.css";

export interface Phone {
  platform: string;
  build: number | string;
  inPlay: boolean;
  allowed: boolean;
  /** Where the updates come from; absent for the page's own address. */
  updateBase?: string;
  /** Downloads wait for finish() while this is on. */
  slow?: boolean;
  broken?: boolean;
}

const calls: string[] = [];
const listeners: Record<string, () => void> = {};
let finish: () => void = () => undefined;
let progress: (state: { loaded: number; total: number }) => void = () => undefined;

function fakeBridge(phone: Phone): AppBridge {
  const call = async (...what: unknown[]): Promise<void> => {
    calls.push(what.join(" "));
  };
  const download = async (url: string): Promise<string> => {
    calls.push(`download ${new URL(url).pathname}`);
    if (phone.slow)
      await new Promise<void>((done) => {
        finish = done;
      });
    if (phone.broken) throw new Error("another digest");
    return `got ${url.split("/").pop()}`;
  };
  return {
    platform: phone.platform,
    info: async () => ({ build: phone.build, version: "2.5" }),
    onBackButton: (fn) => {
      listeners["back"] = fn;
    },
    onResume: (fn) => {
      listeners["resume"] = fn;
    },
    impact: (strength) => call("impact", strength),
    code: {
      started: () => call("started"),
      download: ({ url }) => download(url),
      useNow: (id) => call("now:", id),
      useAtNextStart: (id) => call("next start:", id),
    },
    apk: {
      canInstall: async () => ({ allowed: phone.allowed }),
      openInstallSettings: () => call("settings"),
      download: async ({ url, name }) => ({ path: `${await download(url)} as ${name}` }),
      onProgress: (fn) => {
        progress = fn;
        return () => void call("progress ended");
      },
      install: ({ path }) => call("install:", path),
    },
  };
}

const lab = {
  calls,
  phone: null as Phone | null,
  shell: null as AppShell | null,
  start(phone: Phone): void {
    lab.phone = phone;
    lab.shell = installApp({
      bridge: fakeBridge(phone),
      inPlay: () => phone.inPlay,
      updateBase: phone.updateBase ?? `${location.origin}/updates`,
      fallbackBuild: 7,
    });
  },
  signal: (name: string) => listeners[name]?.(),
  finish: () => finish(),
  progress: (loaded: number) => progress({ loaded, total: 300 }),
};

declare global {
  interface Window {
    lab: typeof lab;
  }
}

window.lab = lab;
