// Until notices and navigation have landed.
export const notify: (message: unknown, kind: string, options: { long: boolean }) => void = () => {};
const NavigationService: { navigate(name: string, params?: object): boolean } = { navigate: () => false };
export default NavigationService;
