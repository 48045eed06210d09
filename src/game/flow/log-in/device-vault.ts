// Seals short texts with a key that belongs to this device: the browser keeps it, and no page code can read it out.

const database = "brm.vault";
const store = "keys";
const keyName = "device";

const algorithm = "AES-GCM";
const ivLength = 12;

/** Only a secure page has the means to seal anything, and some browsers throw where they keep nothing. */
export function canSeal(): boolean {
  try {
    return Boolean(globalThis.crypto?.subtle && globalThis.indexedDB);
  } catch {
    return false;
  }
}

const answered = <T>(request: IDBRequest<T>): Promise<T> =>
  new Promise((done, fail) => {
    request.onsuccess = () => done(request.result);
    request.onerror = () => fail(request.error);
  });

function openVault(): Promise<IDBDatabase> {
  const request = indexedDB.open(database, 1);
  request.onupgradeneeded = () => request.result.createObjectStore(store);
  return answered(request);
}

async function deviceKey(): Promise<CryptoKey> {
  const vault = await openVault();
  try {
    const read = (): Promise<CryptoKey | undefined> =>
      answered(vault.transaction(store).objectStore(store).get(keyName));
    const kept = await read();
    if (kept) return kept;
    const fresh = await crypto.subtle.generateKey({ name: algorithm, length: 256 }, false, [
      "encrypt",
      "decrypt",
    ]);
    // Another tab may have been faster; then its key holds for both.
    await answered(vault.transaction(store, "readwrite").objectStore(store).add(fresh, keyName)).catch(
      () => {},
    );
    const held = await read();
    // What is sealed under a key that nobody keeps could never be read again.
    if (!held) throw new Error("the browser keeps no key");
    return held;
  } finally {
    vault.close();
  }
}

const toText = (bytes: Uint8Array): string => btoa(String.fromCharCode(...bytes));
const toBytes = (text: string): Uint8Array<ArrayBuffer> =>
  Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0));

export async function seal(text: string): Promise<string> {
  const key = await deviceKey();
  const iv = crypto.getRandomValues(new Uint8Array(ivLength));
  const sealed = await crypto.subtle.encrypt({ name: algorithm, iv }, key, new TextEncoder().encode(text));
  return toText(new Uint8Array([...iv, ...new Uint8Array(sealed)]));
}

/** The text, or null when it was sealed elsewhere or has been changed, or when the browser gives no key. */
export async function unseal(sealed: string): Promise<string | null> {
  try {
    const key = await deviceKey();
    const bytes = toBytes(sealed);
    const iv = bytes.subarray(0, ivLength);
    const text = await crypto.subtle.decrypt({ name: algorithm, iv }, key, bytes.subarray(ivLength));
    return new TextDecoder().decode(text);
  } catch {
    return null;
  }
}
