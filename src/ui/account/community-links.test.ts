/*
 * Checks that setCommunityLinks filters its input and that listeners hear of changes until they
 * leave. Since the links are set before loadCommunityLinks is called, it answers from the kept
 * promise and downloads nothing.
 */
import { expect, it, vi } from "vitest";
import { loadCommunityLinks, onCommunityLinks, setCommunityLinks } from "./community-links";

it("keeps the secure links of known networks, and tells who listens", async () => {
  const listener = vi.fn();
  const leave = onCommunityLinks(listener);
  expect(listener).toHaveBeenCalledTimes(1);
  // Only discord passes: two addresses don't begin with https, 7 is no string, and guestbook is no
  // known network.
  setCommunityLinks({
    facebook: "http://example.com",
    discord: "https://example.com/invite",
    youtube: "javascript:alert(1)",
    tiktok: 7,
    guestbook: "https://example.com",
  });
  expect(listener).toHaveBeenCalledTimes(2);
  expect(await loadCommunityLinks()).toEqual({ discord: "https://example.com/invite" });
  leave();
  setCommunityLinks(null);
  expect(listener).toHaveBeenCalledTimes(2);
  expect(await loadCommunityLinks()).toEqual({});
});
