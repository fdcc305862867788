/** Starts the app again from its first script, as a phone does after an update. */
export function restart(): void {
  location.reload();
}
