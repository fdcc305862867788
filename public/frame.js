// A wide window on a desk shows the app inside the drawn phone. Tablets and installed apps fill their screen.
if (
  window === window.top &&
  matchMedia('(min-width: 700px)').matches &&
  !matchMedia('(pointer: coarse), (display-mode: standalone)').matches
) {
  location.replace(`/phone/?open=${encodeURIComponent(location.pathname + location.search)}`);
}
