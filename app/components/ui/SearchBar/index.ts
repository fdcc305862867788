export { SearchBar, type SearchBarProps } from './SearchBar';
export { BackSearchHeader } from './BackSearchHeader';
export { useHeaderSearchController, type HeaderSearchController } from './controller';
