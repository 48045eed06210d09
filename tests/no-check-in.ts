// Stored in a test's browser, this keeps the daily check-in from opening by itself over what the test looks at.

const accounts = Array.from({ length: 99 }, (_, i) => i + 1);

export const noCheckIn: Readonly<Record<string, string>> = Object.fromEntries(
  accounts.map((uid) => [`brm.events.auto.${uid}`, "0"]),
);
