// The account window: by the player's wish, or forced on a guest who has to take an id.
import { moveAccountSettings } from "../../../core/settings";
import { sameId } from "../../../ui/account/saved-ids";
import { AccountWindow } from "../../../ui/windows/account/account-window";
import type { Client } from "../client";
import { forgetGuest, readGuestCredentials } from "../log-in/guest-record";
import { isStaff } from "../social/staff";

export function openAccountWindow(client: Client, mustBind = false): AccountWindow {
  const { session, state, flow } = client;
  return new AccountWindow({
    session,
    gm: isStaff(client),
    forced: mustBind ? { slots: state.slots, onLogout: () => void flow.logOut() } : null,
    async guestPassword() {
      // After a reload the session holds only a ticket.
      const guest = session.credentialId?.startsWith("#") ? await readGuestCredentials() : null;
      return guest && sameId(guest.name, state.login) ? guest.pwd : null;
    },
    onBound(id, password) {
      forgetGuest(state.login);
      moveAccountSettings(id);
      flow.updateCredentials(id, password);
      flow.saveResumeRecord();
      void flow.accountStrip.load();
    },
    onPassword: (password) => flow.updateCredentials(null, password),
    onDisplay: (name) => flow.accountStrip.setDisplay(name),
  });
}
