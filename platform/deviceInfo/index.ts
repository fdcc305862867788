/** The device's system version and model, as far as its browser tells: "(Linux; Android 14; Pixel 8)". */
const [, systemVersion, model] = /Android ([\d.]+);? ?([^;)]*)/.exec(navigator.userAgent ?? '') ?? [];

export const deviceInfo = { model: model || null, systemVersion: systemVersion || null };
